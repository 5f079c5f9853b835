// comlaunch {CLSID}: starts the server of a class on the computer where it runs. Programs on other computers run
// it there, for they have neither that computer's registry nor its programs. Ends with an HRESULT.

#include <objbase.h>

#include <string>

#include "platform/com/Launch.h"

int main(int count, char** words) {
  CLSID clsid;
  std::string text = count == 2 ? words[1] : "";
  HRESULT code = CLSIDFromString(std::u16string(text.begin(), text.end()).c_str(), &clsid);
  return FAILED(code) ? code : platform::launchServer(clsid);
}
