/*
 * Tests the registry functions through the TestKey helper and through direct calls, so that what
 * one way writes is read back by the other. The tests cover the matching of names, the order of
 * enumeration, the bytes of values, the sizes reported for short buffers, deletion and error
 * codes. They work under keys of different names, and several steps rely on what earlier ones in
 * the same test left behind.
 */
#include <gmock/gmock.h>

#include "platform/computer/TestKey.h"

using namespace std::string_literals;
using testing::ElementsAre;
using testing::IsEmpty;

TEST(Registry, FindsNamesInAnyCaseAndKeepsThemAsFirstWritten) {
  // Both paths must lead to one key although they differ in case, also in letters beyond ASCII
  // (\xFC against \xDC), and in the final backslash. The first spelling stays: "Ger\xC4t" comes
  // from this line, "P\xF6rt" from the first set, while the second set replaces only the data.
  TestKey shop("Software\\B\xFCro\\Ger\xC4t\\");
  TestKey same("SOFTWARE\\b\xDCRO\\GER\xE4T");
  same.set("P\xF6rt", "1");
  shop.set("p\xD6RT", "2");
  EXPECT_THAT(shop.values(), ElementsAre("P\xF6rt"));
  EXPECT_EQ(same.get("P\xD6RT"), "2");
  EXPECT_THAT(TestKey("software\\b\xFCro").keys(), ElementsAre("Ger\xC4t"));

  // HKEY_CLASSES_ROOT has to show the same keys as Software\Classes, so what is created through
  // one is opened through the other.
  HKEY classes;
  ASSERT_EQ(RegCreateKeyA(HKEY_CLASSES_ROOT, "ClsId\\{1}", &classes), ERROR_SUCCESS);
  RegCloseKey(classes);
  EXPECT_EQ(openKey("Software\\Classes\\CLSID\\{1}"), ERROR_SUCCESS);
}

TEST(Registry, ValuesEnumerateInTheOrderOfTheirCreation) {
  TestKey key("Software\\Order");
  for (const char* name : {"zebra", "ant", "", "cat"}) ASSERT_EQ(key.set(name, "old"), ERROR_SUCCESS);
  // Overwriting in another case and with another type changes the data but neither the place nor
  // the spelling of the name.
  key.set("ZEBRA", "new", REG_BINARY);
  EXPECT_THAT(key.values(), ElementsAre("zebra", "ant", "", "cat"));
  EXPECT_EQ(key.get("zebra"), "new");

  EXPECT_EQ(RegDeleteValueA(key, "Ant"), ERROR_SUCCESS);
  EXPECT_EQ(RegDeleteValueA(key, "Ant"), ERROR_FILE_NOT_FOUND);
  // A null name means the value with the empty name, so this removes "" and leaves zebra and cat.
  EXPECT_EQ(RegDeleteValueA(key, nullptr), ERROR_SUCCESS);
  // A deleted value loses its place: written again, ant comes after cat.
  key.set("ant", "again");
  EXPECT_THAT(key.values(), ElementsAre("zebra", "cat", "ant"));
}

TEST(Registry, KeepsBytesExactlyAsGiven) {
  std::string all;
  for (int c = 0; c < 256; ++c) all += static_cast<char>(c);
  // The s suffix keeps zeros that a plain literal would end at. The texts come with and without a
  // final zero, with zeros inside, and with four and five bytes, the size of a REG_DWORD and one
  // more.
  const std::string texts[] = {"",         "\0"s,       "text",        "text\0"s,   "two\0texts\0"s,
                               all,        all + '\0',  all.substr(1), "a\0b\0\0"s, "a\nb\0"s,
                               "\1\2\3\4", "\1\2\3\4\5"};
  for (DWORD type : {0u, REG_SZ, REG_BINARY, REG_DWORD, REG_MULTI_SZ, 77u}) {
    TestKey key("Software\\Bytes\\" + std::to_string(type));
    // All texts are written before the first is read, so a value that spoils its neighbour shows
    // up too.
    for (size_t i = 0; i < std::size(texts); ++i) key.set(std::to_string(i), texts[i], type);
    for (size_t i = 0; i < std::size(texts); ++i) EXPECT_EQ(key.get(std::to_string(i)), texts[i]) << type;
  }
}

TEST(Registry, TellsWhatAShortBufferShouldHave) {
  TestKey key("Software\\Buffers");
  key.set("Portname", "USB001\0"s);
  BYTE data[7] = {};
  DWORD type = 0, size = 0;
  // Without a buffer the call succeeds and tells the type or the size, whichever is asked for.
  EXPECT_EQ(RegQueryValueExA(key, "Portname", nullptr, &type, nullptr, nullptr), ERROR_SUCCESS);
  EXPECT_EQ(type, REG_SZ);
  EXPECT_EQ(RegQueryValueExA(key, "Portname", nullptr, nullptr, nullptr, &size), ERROR_SUCCESS);
  // Six letters and the stored zero.
  EXPECT_EQ(size, 7);
  // One byte too few. The failing call puts 7 into size, which is why the next call succeeds
  // without setting it again.
  size = 6;
  EXPECT_EQ(RegQueryValueExA(key, "Portname", nullptr, &type, data, &size), ERROR_MORE_DATA);
  EXPECT_EQ(size, 7);
  EXPECT_EQ(RegQueryValueExA(key, "Portname", nullptr, &type, data, &size), ERROR_SUCCESS);
  EXPECT_STREQ(reinterpret_cast<char*>(data), "USB001");
  EXPECT_EQ(RegQueryValueExA(key, "Portnam", nullptr, &type, data, &size), ERROR_FILE_NOT_FOUND);

  char name[9];
  // The size of a name counts the final zero on the way in but not on the way out: "Portname"
  // needs 9 and comes back as 8, even when only the data did not fit.
  DWORD nameSize = 8;
  EXPECT_EQ(RegEnumValueA(key, 0, name, &nameSize, nullptr, nullptr, nullptr, nullptr), ERROR_MORE_DATA);
  nameSize = 9, size = 6;
  EXPECT_EQ(RegEnumValueA(key, 0, name, &nameSize, nullptr, &type, data, &size), ERROR_MORE_DATA);
  EXPECT_EQ(size, 7);
  EXPECT_EQ(nameSize, 8);
  TestKey below("12345678", key);
  EXPECT_EQ(RegEnumKeyA(key, 0, name, 8), ERROR_MORE_DATA);
  EXPECT_EQ(RegEnumKeyA(key, 0, name, 9), ERROR_SUCCESS);
  EXPECT_STREQ(name, "12345678");
}

TEST(Registry, DeletesOnlyKeysWithoutSubKeys) {
  TestKey top("Software\\Top");
  for (const char* name : {"a", "b", "c"}) TestKey(name, top).set("value", "x");
  EXPECT_EQ(RegDeleteKeyA(HKEY_LOCAL_MACHINE, "Software\\Top"), ERROR_ACCESS_DENIED);
  EXPECT_THAT(top.keys(), ElementsAre("a", "b", "c"));

  TestKey open("b", top);
  char name[8];
  // The index stays 0 because the remaining keys move up after each deletion; counting upwards
  // would skip some.
  while (RegEnumKeyA(top, 0, name, sizeof name) == ERROR_SUCCESS)
    ASSERT_EQ(RegDeleteKeyA(top, name), ERROR_SUCCESS);
  // The handle opened before the deletion is still a handle, but its key is gone, which is a
  // different answer from ERROR_INVALID_HANDLE.
  EXPECT_EQ(open.set("value", "y"), ERROR_KEY_DELETED);
  EXPECT_EQ(openKey("", open), ERROR_KEY_DELETED);

  // A new key of the same name starts empty and does not bring back the old value.
  TestKey again("b", top);
  EXPECT_THAT(again.values(), IsEmpty());
  EXPECT_EQ(RegDeleteKeyA(top, "a"), ERROR_FILE_NOT_FOUND);
  EXPECT_EQ(RegDeleteKeyA(top, "a\\b"), ERROR_FILE_NOT_FOUND);
}

TEST(Registry, AnswersBadCallsWithTheirCode) {
  HKEY key;
  ASSERT_EQ(RegOpenKeyExA(HKEY_LOCAL_MACHINE, "Software", 0, KEY_READ, &key), ERROR_SUCCESS);
  ASSERT_EQ(RegCloseKey(key), ERROR_SUCCESS);
  HANDLE event = CreateEventA(nullptr, FALSE, FALSE, nullptr);
  SetLastError(77);
  // A closed key, null, an object of another kind and INVALID_HANDLE_VALUE must all get the same
  // answer.
  for (HKEY bad : {key, HKEY{}, static_cast<HKEY>(event), static_cast<HKEY>(INVALID_HANDLE_VALUE)}) {
    DWORD size = 0;
    EXPECT_EQ(openKey("Software", bad), ERROR_INVALID_HANDLE);
    EXPECT_EQ(RegCloseKey(bad), ERROR_INVALID_HANDLE);
    EXPECT_EQ(RegQueryValueExA(bad, "x", nullptr, nullptr, nullptr, &size), ERROR_INVALID_HANDLE);
    EXPECT_EQ(RegSetValueExA(bad, "x", 0, REG_SZ, nullptr, 0), ERROR_INVALID_HANDLE);
  }
  // Succeeds only if RegCloseKey refused the event without closing it.
  EXPECT_EQ(CloseHandle(event), TRUE);

  // Closing a root succeeds but does not end it: the calls below go on using it.
  EXPECT_EQ(RegCloseKey(HKEY_LOCAL_MACHINE), ERROR_SUCCESS);
  EXPECT_EQ(RegDeleteKeyA(HKEY_LOCAL_MACHINE, nullptr), ERROR_INVALID_PARAMETER);
  EXPECT_EQ(RegDeleteKeyA(HKEY_LOCAL_MACHINE, ""), ERROR_INVALID_PARAMETER);
  EXPECT_EQ(RegOpenKeyExA(HKEY_LOCAL_MACHINE, "Software", 0, KEY_READ, nullptr), ERROR_INVALID_PARAMETER);
  EXPECT_EQ(RegCreateKeyA(HKEY_LOCAL_MACHINE, std::string(256, 'x').c_str(), &key), ERROR_INVALID_PARAMETER);
  EXPECT_EQ(openKey("Software\\None\\Such"), ERROR_FILE_NOT_FOUND);
  EXPECT_EQ(GetLastError(), 77) << "registry functions leave it alone";
}

TEST(Registry, NoOpenKeyIsTakenForARoot) {
  constexpr int kUntilValuesComeBack = 128 * 0x2000;
  for (int i = 0; i < kUntilValuesComeBack; ++i) {
    HKEY key;
    ASSERT_EQ(RegOpenKeyExA(HKEY_LOCAL_MACHINE, "Software", 0, KEY_READ, &key), ERROR_SUCCESS);
    // The predefined roots have values from 0x80000000 upwards. The loop opens and closes 128 *
    // 8192 = 1048576 keys, so that a value growing into that range would be noticed.
    ASSERT_LT(reinterpret_cast<ULONG_PTR>(key), 0x80000000);
    RegCloseKey(key);
  }
}
