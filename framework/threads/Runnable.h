#pragma once
#include <windows.h>

namespace kiv {

/// The work of a thread; what it answers becomes the thread's exit code.
class Runnable {
public:
  virtual ~Runnable() = default;
  virtual DWORD run() = 0;
};

class FunctionRunnable : public Runnable {
public:
  using Function = DWORD (*)(void* argument);

  FunctionRunnable(Function function, void* argument) : function_(function), argument_(argument) {}
  DWORD run() override { return function_(argument_); }

private:
  Function function_;
  void* argument_;
};

/// Runs an operation of an object, which must live until the thread has ended.
template <class Target>
class MethodRunnable : public Runnable {
public:
  using Method = int (Target::*)();

  MethodRunnable(Target& target, Method method) : target_(target), method_(method) {}
  DWORD run() override { return (target_.*method_)(); }

private:
  Target& target_;
  Method method_;
};

}  // namespace kiv
