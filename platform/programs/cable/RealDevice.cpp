/*
 * Brings a real USB device to the programs through libusb. First it is described, which decides
 * whether it is wanted, opens it, claims its interfaces and finds its port number; then it is
 * plugged into a UsbDevice, and each pipe gets a thread that carries data one way until the plug
 * is pulled. The threads wait in the UsbDevice, which learns of a transfer's end from libusb's
 * callback, so somebody has to handle libusb's events meanwhile.
 */
#include "platform/programs/cable/RealDevice.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <stdexcept>

#include "platform/base/Root.h"
#include "platform/programs/cable/HidReport.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

constexpr size_t kMostAtOnce = size_t{64} << 10;
constexpr unsigned kPatience = 3000;  // for an answer to a question, in ms
// A standard question to an interface, answered by the device. With the bit for a class request it
// becomes 0xA1.
constexpr uint8_t kFromInterface = 0x81;
constexpr uint8_t kTwoWays = 2;  // the protocol of a printer that answers

template <class... Values>
std::string print(const char* format, Values... values) {
  char text[200];
  snprintf(text, sizeof text, format, values...);
  return text;
}

bool isPrinter(const libusb_interface_descriptor& setting) {
  return setting.bInterfaceClass == LIBUSB_CLASS_PRINTER;
}

// The first printer setting that can answer, or else the interface's first setting. The reference
// points into the configuration, which has to outlive it.
const libusb_interface_descriptor& bestOf(const libusb_interface& interface) {
  for (int i = 0; i < interface.num_altsetting; ++i)
    if (isPrinter(interface.altsetting[i]) && interface.altsetting[i].bInterfaceProtocol == kTwoWays)
      return interface.altsetting[i];
  return interface.altsetting[0];
}

bool isOfTheFamily(const std::string& id) {
  std::string lower = id;
  // Only A to Z, so that no locale has a say.
  for (char& c : lower) c = static_cast<char>(c >= 'A' && c <= 'Z' ? c + ('a' - 'A') : c);
  return lower.find("cpdnpa00") != lower.npos;
}

// A cancelled transfer is no error: this side has ended it, and what it carried until then counts.
DWORD codeOf(libusb_transfer_status status) {
  return status == LIBUSB_TRANSFER_COMPLETED || status == LIBUSB_TRANSFER_CANCELLED ? ERROR_SUCCESS
                                                                                    : ERROR_GEN_FAILURE;
}

}  // namespace

// Null for a device that is to be passed over, an exception for one that its user should hear
// about. As the object is owned from the start, interfaces claimed before an exception are
// released again.
std::unique_ptr<RealDevice> RealDevice::take(libusb_device* device, PortNumbers& ports) {
  std::unique_ptr<RealDevice> taken(new RealDevice(device, ports));
  if (!taken->describe()) return nullptr;
  taken->plug();
  return taken;
}

RealDevice::RealDevice(libusb_device* device, PortNumbers& ports)
    : device_(libusb_ref_device(device), libusb_unref_device), ports_(ports) {}

RealDevice::~RealDevice() {
  // The order matters. Unplugging ends the waits of the threads, and they use the handle until
  // they are joined, so the interfaces are released only then. The port number comes last, when
  // nothing goes through it any more.
  usb_.unplug();
  for (std::thread& thread : threads_) thread.join();
  for (int number : claimed_) libusb_release_interface(handle_.get(), number);
  ports_.giveBack(description_.port);
}

// ---- what it is -----------------------------------------------------------------------------------------

bool RealDevice::describe() {
  libusb_device_descriptor device;
  libusb_config_descriptor* found = nullptr;
  if (libusb_get_device_descriptor(device_.get(), &device)) return false;
  if (libusb_get_active_config_descriptor(device_.get(), &found)) return false;
  const std::unique_ptr<libusb_config_descriptor, decltype(&libusb_free_config_descriptor)> configuration(
      found, libusb_free_config_descriptor);

  // Four small hexadecimal digits each, such as "01a2:0003"; the settings have to spell it the
  // same way.
  const std::string product = print("%04x:%04x", device.idVendor, device.idProduct);
  name_ = "the device " + product;
  bool isOurs = std::ranges::count(computerSettings("usb"), product) > 0;
  std::string id;
  std::vector<const libusb_interface_descriptor*> settings;
  for (int i = 0; i < configuration->bNumInterfaces; ++i) {
    // One setting for each interface. The pointers lead into the configuration, which lives until
    // this function returns.
    settings.push_back(&bestOf(configuration->interface[i]));
    if (!isPrinter(*settings.back())) continue;
    id = askId(*configuration, *settings.back());
    isOurs |= isOfTheFamily(id);
  }
  // A device that is no printer, or does not say what it is, is passed over in silence. A printer
  // that names another family is reported instead.
  if (!isOurs && id.empty()) return false;
  if (!isOurs)
    throw std::runtime_error("the printer " + product +
                             " is of another family and stays with the system; usb=" + product +
                             " in computer.conf would bring it here");

  // Asking for the id may have opened it already, and then this does nothing. The strings and
  // claims below need the handle.
  if (!open()) return false;
  description_ = {device.idVendor, device.idProduct, text(device.iSerialNumber), 0, {}};
  for (const auto* setting : settings) add(*setting);
  for (UsbInterface& interface : description_.interfaces) {
    if (interface.kind == UsbClass::kPrinter) interface.text = id;
    if (interface.kind == UsbClass::kScanner) interface.text = text(configuration->iConfiguration);
  }
  const std::string& serial = description_.serialNumber;
  const std::string byPlace = product + " at " + place();
  // With a serial number the device keeps its port wherever it is plugged in, and the place is
  // only the second name. Without one both names are the place, such as "01a2:0003 at 1-2.3", so
  // the number belongs to the socket.
  description_.port = ports_.take(serial.empty() ? byPlace : product + ' ' + serial, byPlace);
  name_ = print("USB%03u, ", description_.port) + product + (serial.empty() ? "" : ' ' + serial);
  return true;
}

// False only if the device has gone meanwhile; every other failure throws.
bool RealDevice::open() {
  if (handle_) return true;
  libusb_device_handle* handle = nullptr;
  const int code = libusb_open(device_.get(), &handle);
  if (code == LIBUSB_ERROR_ACCESS)
    throw std::runtime_error(name_ + " is a printer that you may not use: become root, or join the group lp");
  if (code == LIBUSB_ERROR_NO_DEVICE) return false;
  if (code) throw std::runtime_error(name_ + " cannot be opened: " + libusb_strerror(code));
  handle_.reset(handle);
  // Otherwise a claim would fail as long as the kernel's driver has the interface. The driver gets
  // it back on release.
  libusb_set_auto_detach_kernel_driver(handle, true);
  return true;
}

// The kernel's driver has asked already. Without one the printer is asked, which takes it from nobody.
std::string RealDevice::askId(const libusb_config_descriptor& configuration,
                              const libusb_interface_descriptor& setting) {
  std::string id;
  std::ifstream known("/sys/bus/usb/devices/" + place() + ':' +
                      std::to_string(configuration.bConfigurationValue) + '.' +
                      std::to_string(setting.bInterfaceNumber) + "/ieee1284_id");
  if (std::getline(known, id)) return id;
  if (!open()) return "";
  unsigned char answer[1024];
  constexpr uint8_t kGetDeviceId = 0;
  const int size = libusb_control_transfer(
      handle_.get(), kFromInterface | LIBUSB_REQUEST_TYPE_CLASS, kGetDeviceId, 0,
      static_cast<uint16_t>(setting.bInterfaceNumber << 8 | setting.bAlternateSetting), answer, sizeof answer,
      kPatience);
  // The answer begins with its own length in two bytes, which are left out. Its end is known from
  // libusb's count, and an error, which is negative, gives an empty id.
  constexpr int kLength = 2;
  return size > kLength ? std::string(answer + kLength, answer + size) : "";
}

std::string RealDevice::text(uint8_t index) {
  unsigned char text[256];
  // Index 0 means that the device has no such string.
  const int size = index ? libusb_get_string_descriptor_ascii(handle_.get(), index, text, sizeof text) : 0;
  return size > 0 ? std::string(text, text + size) : "";
}

// The name that the kernel uses as well: bus 1, port 2 and there port 3 make "1-2.3". Without
// ports, or after an error, it is the bus alone.
std::string RealDevice::place() const {
  uint8_t ports[8];
  const int depth = libusb_get_port_numbers(device_.get(), ports, std::size(ports));
  std::string place = std::to_string(libusb_get_bus_number(device_.get()));
  for (int i = 0; i < depth; ++i) place += (i ? '.' : '-') + std::to_string(ports[i]);
  return place;
}

// A memory card reader or a fax stays with the kernel.
void RealDevice::add(const libusb_interface_descriptor& setting) {
  constexpr std::pair<uint8_t, UsbClass> kKinds[] = {{LIBUSB_CLASS_PRINTER, UsbClass::kPrinter},
                                                     {LIBUSB_CLASS_IMAGE, UsbClass::kScanner},
                                                     {LIBUSB_CLASS_VENDOR_SPEC, UsbClass::kScanner},
                                                     {LIBUSB_CLASS_HID, UsbClass::kPanel}};
  const auto* kind =
      std::ranges::find(kKinds, setting.bInterfaceClass, [](auto& known) { return known.first; });
  // Left unclaimed, and it gets no number among the interfaces.
  if (kind == std::end(kKinds)) return;
  UsbInterface interface { .kind = kind->second };
  for (int i = 0; i < setting.bNumEndpoints; ++i) {
    const libusb_endpoint_descriptor& pipe = setting.endpoint[i];
    // The size is in the lowest 11 bits; those above mean something else: 0x1400 gives 1024. It is
    // at least 1 because carryIn divides by it.
    constexpr uint16_t kSize = 0x7FF;
    interface.pipes.push_back(
        {pipe.bEndpointAddress, std::max<uint16_t>(pipe.wMaxPacketSize & kSize, 1),
         (pipe.bmAttributes & LIBUSB_TRANSFER_TYPE_MASK) == LIBUSB_TRANSFER_TYPE_INTERRUPT});
  }
  // Programs write to a printer's first pipe, whatever stands first in it.
  if (interface.kind == UsbClass::kPrinter)
    std::ranges::stable_partition(interface.pipes, [](auto& pipe) { return !pipe.isIn(); });
  if (interface.kind == UsbClass::kPanel)
    std::erase_if(interface.pipes, [](auto& pipe) { return !pipe.isIn(); });
  // Has to come before getPanel, which uses the first pipe.
  if (interface.pipes.empty()) return;
  claim(setting);
  // The key is the index that the interface is about to get. This must precede push_back, also
  // because getPanel changes the packet size in what is copied there.
  if (interface.kind == UsbClass::kPanel)
    panels_[description_.interfaces.size()] = getPanel(interface, setting.bInterfaceNumber);
  description_.interfaces.push_back(interface);
}

void RealDevice::claim(const libusb_interface_descriptor& setting) {
  const int number = setting.bInterfaceNumber;
  int code = libusb_claim_interface(handle_.get(), number);
  // Noted at once, so that the destructor releases it even if the alternate setting is refused.
  if (!code) claimed_.push_back(number);
  if (!code && setting.bAlternateSetting)
    code = libusb_set_interface_alt_setting(handle_.get(), number, setting.bAlternateSetting);
  if (code == LIBUSB_ERROR_BUSY) throw std::runtime_error(name_ + " is in use by another program");
  if (code) throw std::runtime_error(name_ + " cannot be used: " + libusb_strerror(code));
}

RealDevice::Panel RealDevice::getPanel(UsbInterface& interface, int number) {
  unsigned char bytes[4096];
  const int size = libusb_control_transfer(handle_.get(), kFromInterface, LIBUSB_REQUEST_GET_DESCRIPTOR,
                                           LIBUSB_DT_REPORT << 8, static_cast<uint16_t>(number), bytes,
                                           sizeof bytes, kPatience);
  // A failed question counts as an empty descriptor: reports of one byte, without an id.
  const HidReport report({reinterpret_cast<char*>(bytes), static_cast<size_t>(std::max(size, 0))});
  // Programs are shown the size of a report with its id, while the pipe's real packet size is kept
  // for the transfers. Eight bytes of input without an id show as 9.
  return {report.hasId, std::exchange(interface.pipes[0].packetSize, static_cast<uint16_t>(report.size))};
}

// ---- what goes to and fro -------------------------------------------------------------------------------

void RealDevice::plug() {
  // Before the threads, which wait on its pipes from their first step. The description does not
  // change after this, so they read it without a lock.
  usb_.plug(description_);
  for (size_t i = 0; i < description_.interfaces.size(); ++i)
    for (size_t p = 0; p < description_.interfaces[i].pipes.size(); ++p)
      threads_.emplace_back(
          [this, pipe = UsbPipeName{i, p}] { pipeOf(pipe).isIn() ? carryIn(pipe) : carryOut(pipe); });
}

// A printer without paper refuses data for as long as it likes.
RealDevice::Ended RealDevice::transfer(UsbPipeName name, std::string& bytes) {
  // The callback writes to this, and libusb to the bytes, so after a successful submission the
  // function may not return before the transfer has ended.
  struct Waiting {
    UsbDevice& usb;
    bool hasEnded = false;
  } waiting{usb_};
  const std::unique_ptr<libusb_transfer, decltype(&libusb_free_transfer)> transfer(libusb_alloc_transfer(0),
                                                                                   libusb_free_transfer);
  const UsbPipe& pipe = pipeOf(name);
  constexpr unsigned kNoLimit = 0;
  libusb_fill_bulk_transfer(
      transfer.get(), handle_.get(), pipe.address, reinterpret_cast<unsigned char*>(bytes.data()),
      static_cast<int>(bytes.size()),
      [](libusb_transfer* ended) {
        auto* waiting = static_cast<Waiting*>(ended->user_data);
        waiting->usb.end(waiting->hasEnded);
      },
      &waiting, kNoLimit);
  // The same fields serve both kinds, so only the type is changed.
  if (pipe.isInterrupt) transfer->type = LIBUSB_TRANSFER_TYPE_INTERRUPT;
  // What was not submitted has no callback, and waiting for it would never end.
  if (const int code = libusb_submit_transfer(transfer.get()))
    return {code == LIBUSB_ERROR_NO_DEVICE ? LIBUSB_TRANSFER_NO_DEVICE : LIBUSB_TRANSFER_ERROR, 0};
  if (!usb_.waitForEnd(name, waiting.hasEnded)) {
    // This only asks for the end. The buffer is in use until the callback comes, hence the second
    // wait, which nothing cuts short.
    libusb_cancel_transfer(transfer.get());
    usb_.waitForEnd(waiting.hasEnded);
  }
  // A stalled pipe would refuse every further transfer until this is done.
  if (transfer->status == LIBUSB_TRANSFER_STALL) libusb_clear_halt(handle_.get(), pipe.address);
  return {transfer->status, static_cast<size_t>(transfer->actual_length)};
}

void RealDevice::carryOut(UsbPipeName name) {
  while (auto data = usb_.offer(name, kMostAtOnce)) {
    const Ended ended = transfer(name, data->bytes);
    // Tells how much has really gone, also after an error or a cancelled transfer, where it may be
    // less than was offered.
    usb_.took(name, ended.count, codeOf(ended.status));
  }
}

void RealDevice::carryIn(UsbPipeName name) {
  const auto panel = panels_.find(name.interface);
  const bool isPanel = panel != panels_.end();
  // For a panel the description has the report's size by now, so the device's own is taken from
  // getPanel's answer.
  const size_t packet = isPanel ? panel->second.packetSize : pipeOf(name).packetSize;
  // No room means that the thread is to end. Otherwise the buffer is made of whole packets: room
  // for 100 bytes and packets of 64 give 128.
  while (const size_t room = usb_.waitForRoom(name)) {
    // With less than a packet's room the device would have sent too much.
    std::string bytes((std::min(room, kMostAtOnce) + packet - 1) / packet * packet, '\0');
    const Ended ended = transfer(name, bytes);
    bytes.resize(ended.count);
    if (isPanel && !bytes.empty()) {
      // Programs expect the id first: 8 bytes from a device without ids become 9 with a 0 in
      // front. Then zeros fill the report up to the room that was asked for.
      if (!panel->second.hasReportId) bytes.insert(0, 1, '\0');
      bytes.resize(room);
    }
    const bool isPrinter = description_.interfaces[name.interface].kind == UsbClass::kPrinter;
    const bool isComplete = ended.status == LIBUSB_TRANSFER_COMPLETED;
    // An empty transfer that succeeded is passed on for a scanner only, where it can mark the end
    // of an answer. A panel's errors are not passed on; it is asked again after the pause.
    if (!bytes.empty() || (isComplete && !isPrinter && !isPanel))
      usb_.send(name, bytes);
    else if (codeOf(ended.status) && !isPanel)
      usb_.refuse(name, codeOf(ended.status));
    // Many printers answer at once that they have nothing to say. Programs would take that for the end of an answer.
    else if (ended.status != LIBUSB_TRANSFER_CANCELLED)
      std::this_thread::sleep_for(20ms);
  }
}

}  // namespace platform
