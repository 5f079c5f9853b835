#pragma once
#include <atomic>
#include <optional>
#include <string>

#include "driver/journal/Reader.h"
#include "framework/threads/Event.h"
#include "outside/qemf/SidePlayer.h"
#include "outside/qemf/SpooledDocument.h"

namespace kiv {

/// One document on its way from the spooler to the printer's port.
class PrintJob {
public:
  PrintJob(DWORD id, std::u16string port, std::u16string title, std::u16string datatype)
      : id_(id), port_(std::move(port)), title_(std::move(title)), datatype_(std::move(datatype)) {}

  /// Returns when all of it is printed. Raises a Win32Exception when something refuses it, and Damaged for a journal
  /// that is.
  void print(const std::u16string& document);

  // From other threads, while it prints.

  void pause() { goesOn_.reset(); }
  void resume() { goesOn_.set(); }
  void cancel();

private:
  void play(const journal::Reader& journal);
  void playSide(HDC context, SidePlayer& player, const Side& side);
  void tellPages(size_t count);
  /// Null for an empty one.
  void passOn(const SpooledDocument* document);
  /// Waits while it is paused.
  void checkCancelled();

  const DWORD id_;
  const std::u16string port_, title_, datatype_;
  Event goesOn_{true, true};
  std::atomic<bool> isCancelled_ = false;
};

}  // namespace kiv
