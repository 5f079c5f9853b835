/*
 * Checks that exceptions, class identity, module states and resources work across module
 * boundaries. Each test loads one or more copies of the same library under names of their own,
 * through Probe, and calls their exported functions. Probe unloads its copy at the end and expects
 * it to be gone, so whatever comes from the module must be destroyed before it.
 */
#include <gtest/gtest.h>

#include <string>

#include "platform/computer/Computer.h"
#include "platform/gui/classes/probe/Probe.h"

using platform::Computer;

/// The program's copy of the module's class.
class ProbeWindow : public CDialog {
  DECLARE_DYNAMIC(ProbeWindow)
};
IMPLEMENT_DYNAMIC(ProbeWindow, CDialog)

namespace {

struct Probe {
  const std::string name;
  const HMODULE module;

  // The comma operator makes sure that the file is in place before it is loaded.
  explicit Probe(const std::string& name)
      : name(name),
        module((Computer::own().install("classes_probe.dll", name), LoadLibraryA(name.c_str()))) {}
  ~Probe() {
    EXPECT_TRUE(FreeLibrary(module));
    EXPECT_FALSE(GetModuleHandleA(name.c_str())) << name << " is still in the process";
  }

  template <class Call>
  Call* find(const char* name) const {
    return reinterpret_cast<Call*>(GetProcAddress(module, name));
  }
};

TEST(ModulesWithClasses, CatchWhatOthersThrow) {
  Probe one("one.dll"), two("two.dll");
  auto* thrower = one.find<ProbeThrowCall>("ProbeThrow");
  // Once by the exact class, once by its base.
  for (bool byBase : {false, true}) {
    Caught caught = two.find<ProbeCatchCall>("ProbeCatch")(thrower, 7, byBase);
    EXPECT_EQ(caught.code, 7);
    EXPECT_EQ(caught.byBase, byBase);
  }
}

TEST(ModulesWithClasses, KnowTheirClassesByName) {
  Probe probe("one.dll");
  // Declared after the probe and so destroyed before it, while the module with its destructor is
  // still loaded.
  std::unique_ptr<CObject> object(probe.find<ProbeMakeCall>("ProbeMake")());
  // The module has its own CRuntimeClass for this class, so the addresses differ and the name has
  // to decide.
  EXPECT_TRUE(object->IsKindOf(RUNTIME_CLASS(ProbeWindow)));
  EXPECT_TRUE(object->IsKindOf(RUNTIME_CLASS(CWnd)));
  EXPECT_FALSE(object->IsKindOf(RUNTIME_CLASS(CWinThread)));
}

// What the module sees while it is entered, and what it does when it is left.
struct Seen {
  HINSTANCE instance = nullptr;
  CString application, text;
  int ends = 0;
} seen;

void look() {
  seen.instance = AfxGetInstanceHandle();
  seen.application = AfxGetApp()->m_pszAppName;
  seen.text.LoadString(101);
  EXPECT_EQ(seen.ends, 0) << "the outermost scope is still there";
}

TEST(ModulesWithClasses, HaveAStateOfTheirOwn) {
  Probe probe("one.dll");
  // The object is global, so values of an earlier run must go.
  seen = {};
  probe.find<ProbeEnterCall>("ProbeEnter")(look, [] {
    ++seen.ends;
    // The function runs while the module's state is still the current one.
    EXPECT_EQ(AfxGetInstanceHandle(), seen.instance);
  });
  EXPECT_EQ(seen.instance, probe.module);
  EXPECT_EQ(seen.application, "Probe");
  EXPECT_EQ(seen.text, "A text of the module");
  EXPECT_EQ(seen.ends, 1);
  // After the last scope the thread is back in the program's state.
  EXPECT_EQ(AfxGetInstanceHandle(), GetModuleHandleA(nullptr));
}

TEST(ModulesWithClasses, AreInTheirStateForEachMessage) {
  Probe probe("one.dll");
  std::unique_ptr<CObject> object(probe.find<ProbeMakeCall>("ProbeMake")());
  auto& window = static_cast<CWnd&>(*object);
  ASSERT_TRUE(window.CreateEx(0, nullptr, "Probe", WS_POPUP, CRect(0, 0, 10, 10), nullptr, 0));
  EXPECT_EQ(window.SendMessage(WM_USER), reinterpret_cast<LRESULT>(probe.module));
  // The message was sent outside all scopes, and handling it must leave none behind.
  EXPECT_EQ(AfxGetInstanceHandle(), GetModuleHandleA(nullptr));
}

TEST(SearchChain, HasALibraryUntilItIsFreed) {
  AFX_MANAGE_STATE(AfxGetStaticModuleState());
  CString text;
  EXPECT_FALSE(text.LoadString(101));
  {
    Probe library("one.dll");
    // Not a leak: the search chain takes the object over.
    new CDynLinkLibrary(library.module);
    EXPECT_TRUE(text.LoadString(101));
    // String tables are stored in blocks of 16, numbered from 1, so text 101 is in block 101 / 16
    // + 1 = 7.
    EXPECT_EQ(AfxFindResourceHandle(MAKEINTRESOURCEA(7), RT_STRING), library.module);
  }
  // The search drops the entry of the freed module, and LoadString() has emptied the text before
  // looking.
  EXPECT_FALSE(text.LoadString(101));
  EXPECT_TRUE(text.IsEmpty());
}

}  // namespace
