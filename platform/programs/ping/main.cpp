// ping [-w MILLISECONDS] [-n COUNT] ADDRESS      asks an address whether anybody is there, once whatever the count
//
// It ends with 0 as soon as there is an answer; otherwise with 1 when the time is up, also when there is no way to that
// address: whoever starts it only looks at how long it takes.

#include <netinet/ip_icmp.h>
#include <poll.h>
#include <sys/socket.h>

#include <cstdio>
#include <cstring>
#include <stdexcept>
#include <vector>

#include "platform/base/Clock.h"
#include "platform/base/Descriptor.h"
#include "platform/include/winbase.h"
#include "platform/winsock/MachinesPlace.h"
#include "platform/winsock/Network.h"

using platform::Deadline;
using platform::Descriptor;

namespace {

uint16_t checksumOf(const icmphdr& request) {
  uint16_t words[sizeof request / 2];
  memcpy(words, &request, sizeof request);
  uint32_t sum = 0;
  for (uint16_t word : words) sum += word;
  return static_cast<uint16_t>(~(sum + (sum >> 16)));
}

// The machine lets users send these through sockets for datagrams, or only root through raw ones.
bool answers(uint32_t address, const Deadline& deadline) {
  Descriptor file(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, IPPROTO_ICMP));
  bool isRaw = !file;
  if (isRaw) file = Descriptor(socket(AF_INET, SOCK_RAW | SOCK_CLOEXEC, IPPROTO_ICMP));
  platform::MachinesPlace place({address, 0});
  icmphdr request{};
  request.type = ICMP_ECHO;
  request.un.echo.id = htons(static_cast<uint16_t>(GetCurrentProcessId()));
  request.checksum = checksumOf(request);
  if (connect(file, place.generic(), sizeof place) != 0 || send(file, &request, sizeof request, 0) < 0)
    return false;
  do {
    pollfd input{file, POLLIN, 0};
    if (poll(&input, 1, static_cast<int>(deadline.nextLook() / std::chrono::milliseconds(1)) + 1) <= 0)
      continue;
    uint8_t packet[1500];
    ssize_t size = recv(file, packet, sizeof packet, 0);
    size_t header = isRaw ? (packet[0] & 15) * 4u : 0;  // a raw one also gives what lies around it
    icmphdr answer{};
    if (size < static_cast<ssize_t>(header + sizeof answer)) continue;
    memcpy(&answer, packet + header, sizeof answer);
    if (answer.type == ICMP_ECHOREPLY && (!isRaw || answer.un.echo.id == request.un.echo.id)) return true;
  } while (!deadline.passed());
  return false;
}

}  // namespace

int main(int count, char** words) {
  DWORD limit = 4000;
  std::string host;
  for (int i = 1; i < count; ++i) {
    bool hasValue = i + 1 < count && (!strcmp(words[i], "-w") || !strcmp(words[i], "-n"));
    if (hasValue && words[i][1] == 'w') limit = static_cast<DWORD>(std::strtoul(words[i + 1], nullptr, 10));
    hasValue ? ++i : (host = words[i], 0);
  }
  auto address = platform::addressIn(host);
  if (!address) {
    fprintf(stderr, "ping [-w MILLISECONDS] [-n COUNT] ADDRESS\n");
    return 2;
  }
  Deadline deadline(limit);
  if (platform::isOwnNetwork() ? platform::isAlive(*address) : answers(*address, deadline)) {
    printf("%s answers\n", host.c_str());
    return 0;
  }
  while (!deadline.passed())
    Sleep(static_cast<DWORD>(deadline.nextLook() / std::chrono::milliseconds(1)) + 1);
  printf("%s does not answer\n", host.c_str());
  return 1;
}
