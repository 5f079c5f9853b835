#pragma once
// Two interfaces for tests: of a server, and of what it calls back.

#include <unknwn.h>

constexpr CLSID kToyClass = {0x70F00001, 1, 2, {3, 4, 5, 6, 7, 8, 9, 10}};
constexpr IID kToy = {0x70F00002, 1, 2, {3, 4, 5, 6, 7, 8, 9, 10}};
constexpr IID kToyListener = {0x70F00003, 1, 2, {3, 4, 5, 6, 7, 8, 9, 10}};

struct IToyListener : IUnknown {
  virtual HRESULT hear(LONG number, LONG* answer) = 0;
};

struct ToyListener {
  IID iid;
  IUnknown* sink;
};

struct IToy : IUnknown {
  virtual HRESULT add(LONG first, LONG second, LONG* sum) = 0;
  /// Fills the answer with the text and zeros.
  virtual HRESULT copy(const char* text, const BYTE* data, LONG size, char* answer, LONG answerSize) = 0;
  /// Calls the listener back with each number below `count`, and adds up what it answers.
  virtual HRESULT tell(ToyListener listener, LONG count, LONG* sum) = 0;
  /// Keeps it in place of the last one; null for none.
  virtual HRESULT keep(ToyListener listener) = 0;
  virtual HRESULT tellKept(LONG number, LONG* answer) = 0;
  /// Sets the value to 1 and fails with that code; throws for 0.
  virtual HRESULT fail(LONG code, LONG* value) = 0;
  virtual HRESULT serverId(LONG* id) = 0;
  /// The account that makes this call, empty when nobody can say.
  virtual HRESULT caller(char* account, LONG size) = 0;
};
