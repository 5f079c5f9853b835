/*
 * Passes debug output to standard error only while a tracer is attached, which Linux shows as a
 * TracerPid other than 0; each call with a text looks anew.
 */
#include <cstdio>
#include <fstream>
#include <string>

#include "platform/include/winbase.h"

namespace {

bool hasDebugger() {
  std::ifstream status("/proc/self/status");
  for (std::string name; status >> name;)
    if (name == "TracerPid:") return status >> name && name != "0";
  return false;
}

}  // namespace

void WINAPI OutputDebugStringA(LPCSTR text) {
  if (text && hasDebugger()) fputs(text, stderr);
}
