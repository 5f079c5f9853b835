#include <algorithm>
#include <string>

#include "platform/base/LastError.h"

using platform::fail;

namespace {

struct Message {
  DWORD code;
  const char* text;
};

// Rising by code.
constexpr Message kMessages[] = {
    {0, "Everything went well."},
    {1, "The function is not available here or not now."},
    {2, "There is no such file, key or value."},
    {3, "A folder in the path does not exist."},
    {5, "Access is denied."},
    {6, "The handle does not name anything that is open."},
    {8, "There is not enough memory for the request."},
    {14, "The memory is used up."},
    {21, "The device is not ready."},
    {22, "The device does not know the command."},
    {23, "The data may have been damaged on their way."},
    {29, "The device could not be written to."},
    {30, "The device could not be read from."},
    {31, "The device does not work."},
    {50, "The request is not supported."},
    {52, "The name is already taken."},
    {62, "There is no room for more documents to print."},
    {63, "The document was cancelled."},
    {67, "The network has nothing of that name."},
    {80, "A file of that name already exists."},
    {87, "A parameter is wrong."},
    {111, "The name is too long for the buffer."},
    {112, "The disk is full."},
    {122, "The buffer is too small for the data."},
    {123, "The name contains a character that names cannot have."},
    {124, "There is no such level of information."},
    {126, "The module was not found."},
    {127, "The module does not export the function."},
    {131, "The position lies before the start of the file."},
    {170, "The resource is in use."},
    {183, "An object of that name already exists."},
    {232, "There is no data."},
    {234, "There is more data than the buffer holds."},
    {258, "The wait has timed out."},
    {259, "There are no more entries."},
    {288, "The mutex belongs to another thread."},
    {298, "The semaphore cannot count any higher."},
    {317, "There is no text for the message number."},
    {995, "The transfer was cancelled."},
    {996, "The transfer has not ended yet."},
    {997, "The transfer continues in the background."},
    {1004, "The flags are wrong."},
    {1016, "The registry could not be read or written."},
    {1018, "The registry key has been deleted."},
    {1053, "The service did not answer in time."},
    {1056, "The service is already running."},
    {1060, "There is no service of that name."},
    {1062, "The service is not running."},
    {1063, "The program was not started by the service manager."},
    {1065, "There is no such database of services."},
    {1072, "The service is marked for deletion."},
    {1073, "A service of that name already exists."},
    {1113, "The text contains bytes that are no character."},
    {1114, "The module refused to start."},
    {1117, "The device reported a failed transfer."},
    {1168, "The element was not found."},
    {1222, "There is no network."},
    {1223, "The user has cancelled."},
    {1227, "The network address is already in use."},
    {1232, "The computer cannot be reached."},
    {1241, "The network address does not fit the request."},
    {1305, "The revision is unknown."},
    {1325, "The password was not accepted."},
    {1332, "The account name is unknown."},
    {1336, "The access list is damaged."},
    {1337, "The security identifier is damaged."},
    {1344, "The access list has no room for another entry."},
    {1359, "An internal error has occurred."},
    {1361, "The security descriptor has the other form."},
    {1400, "There is no such window."},
    {1407, "The window's class was not found."},
    {1410, "The window class is already registered."},
    {1411, "The window class is not registered."},
    {1412, "The window class still has open windows."},
    {1444, "The thread does not exist or takes no messages."},
    {1460, "No answer came in time."},
    {1629, "The data is of another type."},
    {1722, "The server cannot be reached."},
    {1726, "The call to the server broke off."},
    {1780, "A required reference is missing."},
    {1783, "The data of the call is damaged."},
    {1784, "The buffer cannot be used for the request."},
    {1796, "The port is unknown."},
    {1797, "The printer's driver is unknown."},
    {1798, "The print processor is unknown."},
    {1801, "There is no printer of that name."},
    {1802, "There is a printer of that name already."},
    {1804, "The printer cannot print documents of that type."},
    {1805, "The environment is unknown."},
    {1813, "The file does not contain such a resource."},
    {1906, "The printer is not set up yet: open its status window."},
    {3000, "The print monitor is unknown."},
    {3003, "No document has been started."},
    {3006, "The print monitor is already installed."},
    {3017, "The computer has to be restarted first."},
    {10004, "The socket was closed during the call."},
    {10013, "The socket may not do that."},
    {10014, "The buffer of the call is too short."},
    {10022, "The socket cannot do that now."},
    {10024, "There are too many open sockets."},
    {10035, "The socket has nothing to give or no room yet."},
    {10037, "The socket is already about to do that."},
    {10038, "The handle does not name an open socket."},
    {10040, "The datagram is longer than the buffer."},
    {10042, "The socket has no such option."},
    {10043, "There are no sockets of that kind."},
    {10048, "The network address and port are already in use."},
    {10049, "The network address is not one of this computer."},
    {10050, "The network is down."},
    {10051, "There is no way to that network."},
    {10053, "The connection was given up on this side."},
    {10054, "The other side has reset the connection."},
    {10055, "There is no memory left for the socket."},
    {10056, "The socket is already connected."},
    {10057, "The socket is not connected."},
    {10058, "The socket has already ended that direction."},
    {10060, "The other side did not answer in time."},
    {10061, "Nobody listens there: the connection was refused."},
    {10065, "There is no way to that computer."},
    {10093, "The network functions have not been started."},
    {11001, "There is no computer of that name."},
    {0x80004002, "The object does not have the interface."},
    {0x80010105, "The server failed while it carried out the call."},
    {0x80010106, "The thread already uses components in another mode."},
    {0x80010108, "The object is disconnected from its clients."},
    {0x80010119, "Security is already settled for this process."},
    {0x80040154, "The class is not registered."},
    {0x80040155, "The interface is not registered."},
    {0x800401F0, "The thread has not been prepared for components."},
    {0x800401F3, "The text does not name a class."},
    {0x80080005, "The server program could not be started."},
    {0x80080008, "The server is about to end."},
};
static_assert(std::ranges::is_sorted(kMessages, {}, &Message::code));

const Message* findMessage(DWORD code) {
  if (code >> 16 == 0x8007) code &= 0xFFFF;  // a system code in the clothes of a component's result
  auto* found = std::ranges::lower_bound(kMessages, code, {}, &Message::code);
  return found != std::end(kMessages) && found->code == code ? found : nullptr;
}

constexpr DWORD kNeutral = 0;
constexpr DWORD kEnglish = 1033;

}  // namespace

DWORD WINAPI FormatMessageA(DWORD flags, LPCVOID, DWORD code, DWORD language, LPSTR buffer, DWORD size,
                            void*) {
  if ((flags & ~FORMAT_MESSAGE_IGNORE_INSERTS) != FORMAT_MESSAGE_FROM_SYSTEM || !buffer)
    return fail<DWORD>(ERROR_INVALID_PARAMETER);
  auto* message = language == kNeutral || language == kEnglish ? findMessage(code) : nullptr;
  if (!message) return fail<DWORD>(ERROR_MR_MID_NOT_FOUND);
  std::string text = std::string(message->text) + "\r\n";
  if (size <= text.size()) return fail<DWORD>(ERROR_INSUFFICIENT_BUFFER);
  buffer[text.copy(buffer, size)] = '\0';
  return static_cast<DWORD>(text.size());
}
