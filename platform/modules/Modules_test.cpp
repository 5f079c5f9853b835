#include <gmock/gmock.h>
#include <windows.h>

#include <filesystem>
#include <functional>
#include <thread>




namespace fs = std::filesystem;
using testing::EndsWith;

namespace {

struct Visit {
  int count;
  std::string path;
};

class Modules : public testing::Test {
protected:
  static void install(const std::string& built, const std::string& delivered) {
    fs::copy_file(fs::path(HOUSE_MODULES) / built, std::string(std::getenv("WINROOT")) + "/drives/c/WINDOWS/system32/" + delivered,
                  fs::copy_options::overwrite_existing);
  }

  template <class Function>
  static Function* function(HMODULE module, const char* name) {
    return reinterpret_cast<Function*>(reinterpret_cast<void*>(GetProcAddress(module, name)));
  }

  static Visit visit(HMODULE module) {
    auto visit = function<int(char*, DWORD)>(module, "PatternVisit");
    char path[MAX_PATH] = "";
    int count = visit ? visit(path, sizeof path) : 0;
    return {count, path};
  }
};

TEST_F(Modules, OneModuleUnderAnySpellingOfItsName) {
  install("pattern.dll", "VR__vevo.dll");
  EXPECT_FALSE(GetModuleHandleA("VR__vevo"));
  HMODULE module = LoadLibraryA("VR__VEVO.DLL");
  ASSERT_TRUE(module);
  for (const char* name : {"vr__vevo", "VR__vevo.dll", "c:\\windows\\SYSTEM32\\VR__Vevo.dll",
                           "C:\\WINDOWS\\.\\system32\\VR__vevo"}) {
    EXPECT_EQ(LoadLibraryA(name), module) << name;
    EXPECT_TRUE(FreeLibrary(module));
  }
  EXPECT_EQ(GetModuleHandleA("vr__VEVO"), module);
  EXPECT_EQ(visit(module).path, "C:\\WINDOWS\\system32\\VR__vevo.dll");
  EXPECT_TRUE(FreeLibrary(module));
  EXPECT_FALSE(GetModuleHandleA("VR__vevo"));
  EXPECT_FALSE(FreeLibrary(module));
  EXPECT_EQ(GetLastError(), ERROR_MOD_NOT_FOUND);
}

TEST_F(Modules, BrandCopiesShareNothing) {
  std::vector<HMODULE> modules;
  for (std::string name : {"VR__dude.dll", "KZ__dude.dll", "PA__dude.dll"}) {
    install("pattern.dll", name);
    modules.push_back(LoadLibraryA(name.c_str()));
    for (int count = 1; count <= 3; ++count) {
      Visit seen = visit(modules.back());
      EXPECT_EQ(seen.count, count);
      EXPECT_THAT(seen.path, EndsWith(name));
    }
  }
  for (HMODULE module : modules) EXPECT_TRUE(FreeLibrary(module));
}

}  // namespace
