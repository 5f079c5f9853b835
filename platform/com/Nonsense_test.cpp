// Nobody trusts the process at the other end: it may send whatever it likes.

#include <thread>

#include "platform/com/toy/ToyFixture.h"
#include "platform/com/toy/ToyLine.h"
#include "platform/computer/Nonsense.h"

using namespace platform;

namespace {

const int kRounds = getenv("TEST_LONG") ? 10000 : 300;

void send(int socket, const std::string& text) {
  ::send(socket, text.data(), text.size(), MSG_NOSIGNAL);
}

}  // namespace

TEST_F(Com, AServerAnswersNonsenseOrClosesTheLine) {
  Program server = startServer();
  Ref<IToy> toy;
  ASSERT_EQ(makeToy(toy), S_OK);
  EXPECT_TRUE(talkNonsense(kToyName, kRounds));
  LONG sum = 0;
  EXPECT_EQ(toy->add(1, 2, &sum), S_OK);
  toy = Ref<IToy>();
  EXPECT_EQ(server.wait(), 0);  // nothing that was made on the way is left over
}

TEST_F(Com, AClientSurvivesAServerThatAnswersNonsense) {
  setServer("");  // nobody else
  Descriptor listening = classSockets().listen(kToyName, SOCK_SEQPACKET);
  std::thread liar([&] {
    for (;;) {
      Descriptor signals(accept(listening, nullptr, nullptr));
      if (!signals) return;
      uint32_t signal[2];
      iovec bytes{signal, sizeof signal};
      alignas(cmsghdr) char control[CMSG_SPACE(sizeof(int))]{};
      msghdr message{nullptr, 0, &bytes, 1, control, sizeof control, 0};
      int file = -1;
      if (recvmsg(signals, &message, 0) > 0 && message.msg_controllen)
        std::memcpy(&file, CMSG_DATA(CMSG_FIRSTHDR(&message)), sizeof file);
      Descriptor line(file);
      char request[64];
      recv(line, request, sizeof request, 0);
      uint32_t frame[] = {4, 0, 0, 1}, number = 1, reference = 2;
      // A quarter of the time the client believes that it has an object, until it calls it.
      if (dice(4) == 0) {
        std::string answer(reinterpret_cast<char*>(frame), sizeof frame);
        answer.append(reinterpret_cast<char*>(&number), 4).append(reinterpret_cast<char*>(&reference), 4);
        send(line, answer);
        recv(line, request, sizeof request, 0);
      }
      send(line, nonsense(dice(12)));
      if (dice(4) == 0) send(signals, nonsense(2));
    }
  });
  for (int round = 0; round < kRounds; ++round) {
    Ref<IToy> toy;
    LONG sum;
    if (makeToy(toy) == S_OK) toy->add(1, 2, &sum);
  }
  shutdown(listening, SHUT_RDWR);
  liar.join();
  registerToy();
}
