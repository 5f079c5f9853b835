// The main of programs that define WinMain instead. It lies in a library: the linker takes it only where there is no
// other one.

#include <windows.h>

#include <algorithm>
#include <string>

int main() {
  std::string all = GetCommandLineA();
  size_t program = all.starts_with('"') ? all.find('"', 1) + 1 : std::min(all.find(' '), all.size());
  LPSTR arguments = all.data() + std::min(program + 1, all.size());
  constexpr int kShowNormally = 1;
  return WinMain(GetModuleHandleA(nullptr), nullptr, arguments, kShowNormally);
}
