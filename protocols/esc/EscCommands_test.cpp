#include "protocols/esc/EscCommands.h"

#include <gtest/gtest.h>

#include "framework/base/Exception.h"
#include "protocols/esc/EscCommandFactory.h"

namespace kiv {
namespace {

using Bytes = std::vector<unsigned char>;

Data dataOf(const Bytes& bytes) {
  return Data(bytes.data(), bytes.size());
}
Bytes bytesOf(const Data& data) {
  return Bytes(data.data(), data.data() + data.size());
}
std::unique_ptr<EscCommand> make(const Bytes& bytes) {
  return EscCommandFactory::makeCommand(dataOf(bytes));
}

// Cuts a stream as its receivers do.
std::vector<std::unique_ptr<EscCommand>> takeFrames(Bytes& stream) {
  std::vector<std::unique_ptr<EscCommand>> frames;
  while (stream.size() >= 8) {
    auto header = make(Bytes(stream.begin(), stream.begin() + 8));
    if (header->isSameCommand(NullEscCommand())) {
      stream.erase(stream.begin());
      continue;
    }
    size_t length = 8 + header->parameterLength();
    if (stream.size() < length) break;
    frames.push_back(make(Bytes(stream.begin(), stream.begin() + length)));
    stream.erase(stream.begin(), stream.begin() + length);
  }
  return frames;
}

TEST(EscCommands, FramesComeOutOfTornPieces) {
  const Bytes kPieces[] = {{0x00, 0x1B, 0x53},
                           {0x53, 0x00, 0x00, 0x00, 0x00, 0x00, 0x1B, 0x73, 0x64, 0x05, 0x00},
                           {0x00, 0x00, 0x00, 0x41, 0x42, 0x43, 0x44, 0x45}};
  Bytes stream;
  std::vector<std::unique_ptr<EscCommand>> frames;
  for (const Bytes& piece : kPieces) {
    stream.insert(stream.end(), piece.begin(), piece.end());
    for (auto& frame : takeFrames(stream)) frames.push_back(std::move(frame));
  }
  ASSERT_EQ(frames.size(), 2u);
  EXPECT_EQ(frames[0]->getName(), "PStatusEscCommand");
  EXPECT_EQ(frames[0]->size(), 8u);
  EXPECT_TRUE(HScanDpiEscCommand().isReply(*frames[0]));
  EXPECT_TRUE(HCopyPaperSizeSetEscCommand().isReply(*frames[0]));
  EXPECT_EQ(frames[1]->getName(), "PScanDataEscCommand");
  EXPECT_EQ(frames[1]->parameterLength(), 5);
  EXPECT_EQ(bytesOf(*frames[1]), (Bytes{0x1B, 's', 'd', 5, 0, 0, 0, 0, 'A', 'B', 'C', 'D', 'E'}));
}

TEST(EscCommands, EachHeaderBelongsToOneClass) {
  for (const EscFormat& format : kEscFormats) {
    FixedEscCommand command(format);
    EXPECT_EQ(command.size(), 8u);
    EXPECT_EQ(EscCommandFactory::makeCommand(command)->getName(), format.name);
    for (const EscFormat& other : kEscFormats) {
      EXPECT_EQ(FixedEscCommand(other).isA(command), &other == &format) << format.name << " " << other.name;
    }
  }
}

TEST(EscCommands, AreRecognisedByTheirHeader) {
  struct Case {
    Bytes bytes;
    const char* name;
    int parameterLength;
  };
  const Case kCases[] = {
      {{}, "NullEscCommand", 0},
      {{0x53, 0x1B, 0x53, 0x41, 0, 0, 0, 0, 0}, "NullEscCommand", 0},
      {{0x1B, 0x53, 0x41, 0, 0, 0, 0}, "NullEscCommand", 0},
      {{0x1B, 0x53, 0x41, 0, 0, 0, 0, 0}, "HScanAbortEscCommand", 0},
      {{0x1B, 0x53, 0x41, 1, 0, 0, 0, 0}, "StandardEscCommand", 0},
      {{0x1B, 0x53, 0x47, 0, 0, 0, 0, 1}, "StandardEscCommand", 0},
      {{0x1B, 0x53, 0x44, 0x2C, 1, 9, 9, 9}, "HScanDpiEscCommand", 0},
      {{0x1B, 0x46, 6, 0, 0, 1, 0, 0}, "StandardEscCommand", 256},
      {{0x1B, 0x63, 0x64, 0x10, 0, 0, 0, 0}, "PCopyDataEscCommand", 16},
      {{0x1B, 0x64, 0x70, 0x67, 0, 0, 0, 1}, "PDevParameterGetStatusEscCommand", 256},
      {{0x1B, 0x46, 2, 0, 0x20, 0, 0, 0}, "HFaxModemDataGetEscCommand", 32},
      {{0x1B, 0x73, 0x64, 0xFF, 0xFF, 0, 0, 0}, "PScanDataEscCommand", 65535},
  };
  for (const Case& c : kCases) {
    auto command = make(c.bytes);
    EXPECT_EQ(command->getName(), c.name) << testing::PrintToString(c.bytes);
    EXPECT_EQ(command->parameterLength(), c.parameterLength) << c.name;
  }
}

TEST(EscCommands, KnowTheirReplies) {
  struct Case {
    Bytes request, received;
    bool expects, isReply, isReplyCommand;
  };
  const Bytes kLost = {0x1B, 0x53, 0x53, 0x0B, 0, 0, 0, 0};
  const Case kCases[] = {
      {{0x1B, 'S', 'D', 9, 9, 9, 9, 9}, kLost, true, true, true},
      {{0x1B, 'C', 'S', 'S', 0, 0, 0, 0}, kLost, true, false, true},
      {{0x1B, 'C', 'S', 'S', 0, 0, 0, 0}, {0x1B, 'S', 'S', 0, 0, 0, 5, 7}, true, true, true},
      {{0x1B, 'C', 'P', 'G', 0, 0, 0, 0}, {0x1B, 'c', 'd', 16, 0, 0, 0, 0}, true, true, true},
      {{0x1B, 'F', 2, 0, 0, 0, 0, 0}, {0x1B, 'F', 2, 0, 32, 0, 0, 0}, true, true, true},
      {{0x1B, 'F', 2, 0, 0, 0, 0, 0}, {0x1B, 'F', 3, 0, 32, 0, 0, 0}, true, false, false},
      {{0x1B, 'S', 'G', 0, 0, 0, 0, 0}, kLost, false, false, false},
      {{0x1B, 'A', 'B', 'C', 5, 0, 0x80, 0}, {0x1B, 'A', 'B', 'C', 0, 0, 0, 0}, true, true, true},
      {{0x1B, 'A', 'B', 'C', 5, 0, 0x80, 0}, {0x1B, 'A', 'B', 'D', 0, 0, 0, 0}, true, false, false},
      {{0x1B, 'A', 'B', 'C', 5, 0, 0x7F, 0}, {0x1B, 'A', 'B'}, false, false, false},
      {{}, {}, false, false, false},
  };
  for (const Case& c : kCases) {
    auto request = make(c.request);
    SCOPED_TRACE(request->getName() + " " + testing::PrintToString(c.received));
    EXPECT_EQ(request->expectsReply(), c.expects);
    EXPECT_EQ(request->isReply(dataOf(c.received)), c.isReply);
    EXPECT_EQ(request->isReplyCommand(*make(c.received)), c.isReplyCommand);
  }

  PStatusEscCommand status;
  status.setConnectionLost();
  EXPECT_EQ(bytesOf(status), kLost);
}

TEST(EscCommands, GatherTheirParametersFromPieces) {
  HDevParameterSetEscCommand command(dataOf({0x1B, 'D', 'P', 'S', 0, 0, 3, 0}));
  Data first = dataOf({1}), second = dataOf({2, 3, 4, 5});
  second.setStatus(6);
  EXPECT_TRUE(command.addData(first));
  EXPECT_TRUE(command.addData(second));
  EXPECT_EQ(second.getAttribute(), 2);
  EXPECT_EQ(second.getStatus(), 0);
  EXPECT_EQ(second.size(), 4u) << "the caller consumes them";
  EXPECT_FALSE(command.addData(second));
  EXPECT_EQ(bytesOf(command), (Bytes{0x1B, 'D', 'P', 'S', 0, 0, 3, 0, 1, 2, 3}));
  EXPECT_FALSE(HFaxModemDataSendEscCommand(dataOf({0x1B, 'F', 1, 0, 3, 0, 0, 0})).addData(second));
}

TEST(EscCommands, RefuseTheBytesOfAnotherClass) {
  try {
    HScanGoEscCommand command(HScanAbortEscCommand{});
    FAIL();
  } catch (const Win32Exception& failure) {
    EXPECT_EQ(failure.getCode(), 87);
    EXPECT_EQ(failure.getMessage(),
              "HScanGoEscCommand(const Data&): data does not contain a HScanGoEscCommand.");
  }
  EXPECT_THROW(StandardEscCommand(dataOf({0x1B, 'A', 'B'})), Win32Exception);
}

}  // namespace
}  // namespace kiv
