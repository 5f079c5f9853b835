/*
 * Exports functions that throw, catch, make an object and enter the module's state, so that a
 * caller can see which module's class or state is in effect. ProbeCatch runs a callback that may
 * throw from another module. ProbeMake and ProbeEnter make this module's state current until they
 * return.
 */
#include "platform/gui/classes/probe/Probe.h"

IMPLEMENT_DYNAMIC(ProbeException, CException)

namespace {

class ProbeWindow : public CDialog {
  DECLARE_DYNCREATE(ProbeWindow)
protected:
  LRESULT OnAsked(WPARAM, LPARAM) { return reinterpret_cast<LRESULT>(AfxGetInstanceHandle()); }
  DECLARE_MESSAGE_MAP()
};
IMPLEMENT_DYNCREATE(ProbeWindow, CDialog)
BEGIN_MESSAGE_MAP(ProbeWindow, CDialog)
  ON_MESSAGE(WM_USER, &ProbeWindow::OnAsked)
END_MESSAGE_MAP()

CWinApp application("Probe");

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD reason, LPVOID) {
  return AfxDllMain(reason);
}

extern "C" __declspec(dllexport) void ProbeThrow(int code) {
  throw new ProbeException(code);
}

extern "C" __declspec(dllexport) Caught ProbeCatch(ProbeThrowCall* call, int code, bool byBase) {
  try {
    // With byBase the inner handler is left out, so that even a ProbeException arrives at the one
    // for CException.
    if (!byBase) try {
        call(code);
      } catch (ProbeException* exception) {
        int caught = exception->code;
        exception->Delete();
        return {caught, false};
      }
    call(code);
  } catch (CException* exception) {
    // The cast below is allowed after this test alone; any other CException is reported with code
    // 0.
    bool isProbe = exception->IsKindOf(RUNTIME_CLASS(ProbeException));
    int caught = isProbe ? static_cast<ProbeException*>(exception)->code : 0;
    exception->Delete();
    return {caught, true};
  }
  return {};
}

extern "C" __declspec(dllexport) CObject* ProbeMake() {
  AFX_MANAGE_STATE(AfxGetStaticModuleState());
  return RUNTIME_CLASS(ProbeWindow)->CreateObject();
}

extern "C" __declspec(dllexport) void ProbeEnter(void (*inside)(), void (*atEnd)()) {
  AFX_MANAGE_STATE(AfxGetStaticModuleState());
  {
    AFX_MANAGE_STATE(AfxGetStaticModuleState());  // as when a message comes meanwhile
    // Registered while the state is entered a second time. The inner block ends before inside()
    // runs, so a caller can tell from the order of the calls which leaving triggers atEnd.
    AfxCallWhenLeft(atEnd);
  }
  inside();
}
