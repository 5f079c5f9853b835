#include "platform/spooler/WrittenDocument.h"

#include <optional>

#include "platform/base/LastError.h"
#include "platform/spooler/PrintLine.h"
#include "platform/spooler/Spooler.h"

namespace platform {
namespace {

/// What both roads to the spooler have: it says nothing as long as all goes well.
class Told : public WrittenDocument {
public:
  DWORD write(std::string_view bytes) override {
    for (; !bytes.empty() && !code(); bytes.remove_prefix(std::min(bytes.size(), kLongestPiece)))
      if (!send(bytes.substr(0, kLongestPiece))) code_ = receive();
    return code_;
  }
  DWORD end() override {
    if (!code()) code_ = sendEnd() ? receive() : DWORD{RPC_S_CALL_FAILED};
    return code_;
  }
  DWORD code() override {
    if (!code_ && isAnswered()) code_ = receive();
    return code_;
  }

protected:
  virtual bool send(std::string_view bytes) = 0;
  virtual bool sendEnd() = 0;
  virtual bool isAnswered() const = 0;
  virtual DWORD receive() = 0;

  DWORD code_ = ERROR_SUCCESS;
};

class Queued : public Told {
public:
  explicit Queued(SpoolerCall call) : call_(std::move(call)) {}

private:
  bool send(std::string_view bytes) override { return call_.send(bytes); }
  bool sendEnd() override { return call_.send({}); }
  bool isAnswered() const override { return call_.isAnswered(); }
  DWORD receive() override { return call_.receive(); }

  SpoolerCall call_;
};

bool say(PrintWord word, std::string_view bytes = {}) {
  return ownPrintLine().line.send(Message(static_cast<uint32_t>(word), bytes).bytes());
}
/// Code and job.
MessageReader hear(std::string& place) {
  place = ownPrintLine().line.receive().value_or(Message(uint32_t{RPC_S_CALL_FAILED}).bytes());
  return MessageReader(place);
}

class OnPort : public Told {
public:
  DWORD endPage() override {
    if (!code()) say(PrintWord::kPage);
    return code_;
  }

private:
  bool send(std::string_view bytes) override { return say(PrintWord::kWrite, bytes); }
  bool sendEnd() override { return say(PrintWord::kEnd); }
  bool isAnswered() const override { return waitForInput({ownPrintLine().line.file()}, Deadline(0)) == 0; }
  DWORD receive() override {
    std::string answer;
    return hear(answer).number();
  }
};

class InFile : public WrittenDocument {
public:
  InFile(std::string path, HANDLE file) : path_(std::move(path)), file_(file) {}
  ~InFile() override {
    CloseHandle(file_);
    if (!isWhole_) DeleteFileA(path_.c_str());
  }

  DWORD write(std::string_view bytes) override {
    DWORD done;
    if (!code_ && !WriteFile(file_, bytes.data(), static_cast<DWORD>(bytes.size()), &done, nullptr))
      code_ = GetLastError();
    return code_;
  }
  DWORD end() override {
    isWhole_ = !code_;
    return code_;
  }
  DWORD code() override { return code_; }

private:
  const std::string path_;
  const HANDLE file_;
  DWORD code_ = ERROR_SUCCESS;
  bool isWhole_ = false;
};

}  // namespace

NewDocument writeToQueue(const std::string& printer, const std::string& document, const std::string& datatype,
                         DWORD& id) {
  SpoolerCall call(SpoolerRequest::kPrint, std::string_view(printer), std::string_view(document),
                   std::string_view(datatype));
  if (call.code()) return fail<NewDocument>(call.code());
  id = call.answer().number();
  return std::make_unique<Queued>(std::move(call));
}

NewDocument writeToPort(const std::string& document, const std::string& datatype, DWORD& id) {
  ownPrintLine().line.send(Message(static_cast<uint32_t>(PrintWord::kStart), document, datatype).bytes());
  std::string bytes;
  MessageReader answer = hear(bytes);
  if (DWORD code = answer.number()) return fail<NewDocument>(code);
  id = answer.number();
  return std::make_unique<OnPort>();
}

NewDocument writeToFile(const std::string& path) {
  HANDLE file = CreateFileA(path.c_str(), GENERIC_WRITE, FILE_SHARE_READ, nullptr, CREATE_ALWAYS,
                            FILE_ATTRIBUTE_NORMAL, nullptr);
  return file == INVALID_HANDLE_VALUE ? nullptr : std::make_unique<InFile>(path, file);
}

}  // namespace platform
