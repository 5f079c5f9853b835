// A configuration library for tests, with an item for each thing that can be wrong with one.

#include <string>

#include "ui/util/options/PlayedConfig.h"

using namespace kiv;

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" __declspec(dllexport) int GetConfigData(DWORD, DWORD item, DWORD index, void* buffer,
                                                   DWORD* size) {
  const std::string tooLong(299, 'x');
  const ConfigItem items[] = {
      {1, 0, 0, "Vorn"}, {2, 0, 0, "X100 Series"}, {3, 0, 5}, {4, 0, 0xFFFFFFFF}, {5, 0, 0, tooLong.c_str()},
  };
  return answerConfigData(items, item, index, buffer, size);
}
