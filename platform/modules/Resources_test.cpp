/*
 * Each test builds a small library with ResourceFile, writes it where Computer keeps the system32
 * folder, loads it by its bare name and reads it back through the Win32 calls. Between the file
 * and the expectations stand two helpers, data and text, which turn what those calls give into
 * strings. The tests share no file, so their order does not matter.
 */
#include <gmock/gmock.h>
#include <winuser.h>

#include "platform/computer/Computer.h"
#include "platform/modules/ResourceFile.h"

using platform::Computer;
using platform::ResourceFile;

namespace {

// "none" stands for a resource that was not found, so that presence and absence are compared
// alike. The size has to come from SizeofResource, as the bytes need not end with a zero.
std::string data(HMODULE module, LPCSTR name, LPCSTR type) {
  HRSRC resource = FindResourceA(module, name, type);
  if (!resource) return "none";
  auto bytes = static_cast<const char*>(LockResource(LoadResource(module, resource)));
  return {bytes, SizeofResource(module, resource)};
}

std::string text(HMODULE module, UINT id, int room = 100) {
  // LoadStringA must write its zero even when it finds nothing: else strlen sees the 9 letters of
  // "untouched" against a length of 0. The room may be at most these 100 bytes.
  char buffer[100] = "untouched";
  int length = LoadStringA(module, id, buffer, room);
  EXPECT_EQ(strlen(buffer), static_cast<size_t>(length));
  return buffer;
}

std::string place(const char* name) {
  return Computer::own().file("C:\\WINDOWS\\system32") / name;
}

TEST(Resources, AreFoundByNameAndNumber) {
  ResourceFile file;
  for (const char* name : {"IDO_MODEL", "IDO_A", "idO_z"})
    file.add(RT_RCDATA, name, std::string("of ") + name);
  file.add(RT_RCDATA, WORD{1234}, "by number");
  file.add("KIND", WORD{1234}, "of a kind");
  // Names that differ only in case are the same one, so this is refused; the look-ups below show
  // that the first content stays.
  EXPECT_FALSE(file.add(RT_RCDATA, "ido_model", "twice"));
  file.write(place("options.dll"));
  HMODULE module = LoadLibraryA("options");
  ASSERT_TRUE(module);
  for (const char* name : {"IDO_MODEL", "ido_model", "Ido_Model"})
    EXPECT_EQ(data(module, name, RT_RCDATA), "of IDO_MODEL") << name;
  EXPECT_EQ(data(module, "IDO_A", RT_RCDATA), "of IDO_A");
  EXPECT_EQ(data(module, "IDO_Z", "#10"), "of idO_z");
  EXPECT_EQ(data(module, "#1234", RT_RCDATA), "by number");
  EXPECT_EQ(data(module, MAKEINTRESOURCEA(1234), "kind"), "of a kind");
  // Near misses: a part of a name, a longer one, none, a number sign without digits, a number
  // beyond 16 bits, and digits without the sign, which are a name and not the number 1234.
  for (const char* name : {"IDO_", "IDO_MODEL2", "", "#", "#12345678", "1234"})
    EXPECT_EQ(data(module, name, RT_RCDATA), "none") << name;
  EXPECT_FALSE(FindResourceA(module, "IDO_MODEL", RT_DIALOG));
  FreeLibrary(module);
  EXPECT_FALSE(FindResourceA(module, "IDO_MODEL", RT_RCDATA));
}

TEST(Resources, MissingStringIsEmpty) {
  ResourceFile file;
  file.addString(81, "Error");
  file.addString(95, "\x80 5, bitte");
  file.write(place("texts.dll"));
  HMODULE module = LoadLibraryA("texts");
  // A mark: none of the calls up to the last check may change it, not even those for missing
  // strings.
  SetLastError(7);
  EXPECT_EQ(text(module, 81), "Error");
  // Room for 4 leaves three letters and the zero.
  EXPECT_EQ(text(module, 81, 4), "Err");
  EXPECT_EQ(text(module, 95), "\x80 5, bitte");
  // Strings are kept in blocks of 16. 80 and 82 are empty places in the block of 81, which goes
  // from 80 to 95; 96 and 65535 belong to blocks that the file does not have.
  for (UINT id : {80, 82, 96, 65535}) EXPECT_EQ(text(module, id), "") << id;
  EXPECT_EQ(text(nullptr, 81), "");
  EXPECT_EQ(GetLastError(), 7u);
  FreeLibrary(module);
}

TEST(Resources, AManifestMakesAnActivationContext) {
  ResourceFile file;
  file.add(RT_MANIFEST, WORD{2}, "<assembly/>");
  file.write(place("manifest.dll"));
  HMODULE module = LoadLibraryA("manifest");
  ACTCTXA wanted{};
  wanted.cbSize = sizeof wanted;
  wanted.dwFlags = ACTCTX_FLAG_RESOURCE_NAME_VALID | ACTCTX_FLAG_HMODULE_VALID;
  wanted.hModule = module;
  // The flags promise a resource name, but the field is still null.
  EXPECT_EQ(CreateActCtxA(&wanted), INVALID_HANDLE_VALUE);
  wanted.lpResourceName = MAKEINTRESOURCEA(2);
  HANDLE context = CreateActCtxA(&wanted);
  ULONG_PTR cookie = 0;
  EXPECT_TRUE(ActivateActCtx(context, &cookie));
  EXPECT_TRUE(DeactivateActCtx(0, cookie));
  ReleaseActCtx(context);
  EXPECT_FALSE(ActivateActCtx(context, &cookie));
  FreeLibrary(module);
}

// Whoever has the old library keeps it whole.
TEST(Resources, TheirFileMayBeWrittenAnewWhileItIsLoaded) {
  HMODULE modules[2];
  for (std::string version : {"one", "other"}) {
    ResourceFile file;
    file.add(RT_RCDATA, "VERSION", version);
    file.write(place("fresh.dll"));
    // The first round fills place 0, the second place 1.
    modules[version == "other"] = LoadLibraryA("fresh");
    EXPECT_EQ(data(modules[0], "VERSION", RT_RCDATA), "one");
  }
  EXPECT_EQ(modules[0], modules[1]);
  // Two loads count as two references to one module. Only when both are given back does the next
  // load read the new file.
  FreeLibrary(modules[0]);
  FreeLibrary(modules[0]);
  HMODULE fresh = LoadLibraryA("fresh");
  EXPECT_EQ(data(fresh, "VERSION", RT_RCDATA), "other");
  FreeLibrary(fresh);
}

// Two brands have the same library, perhaps as links to one file: with code that would be refused.
TEST(Resources, EachBrandsLibraryIsAModule) {
  ResourceFile file;
  file.add(RT_RCDATA, WORD{1}, "both");
  file.write(place("VR__txt.dll"));
  std::filesystem::create_hard_link(place("VR__txt.dll"), place("KZ__txt.dll"));
  HMODULE one = LoadLibraryA("VR__txt"), other = LoadLibraryA("KZ__txt");
  EXPECT_NE(one, other);
  FreeLibrary(one);
  EXPECT_EQ(data(other, "#1", RT_RCDATA), "both");
  EXPECT_FALSE(GetProcAddress(other, "DllMain"));
  FreeLibrary(other);
}

}  // namespace
