/*
 * Tests device handles from both sides: the Windows file calls on one, and on the other an
 * emulated device that takes what was written, sends what is to be read or holds a pipe back.
 * Overlapped calls run through Later, whose end() gives the code and the bytes as an Outcome.
 * Plain reads that have to wait run on a thread of their own, and the test goes on only when the
 * device has seen the reader: otherwise the cancel or close could come before the read.
 */
#include <hidsdi.h>
#include <usbprint.h>
#include <usbscan.h>

#include <cstring>
#include <thread>

#include "platform/devices/usb/TestDevice.h"

using namespace platform;
using namespace std::chrono_literals;
using namespace std::string_literals;

namespace {

struct DeviceFile : testing::Test {
  UsbDevice device;
  DeviceFile() { device.plug(kAllInOne); }
};

// Gives the output, cut to the count that was reported, or the refusal as text, so that one
// comparison checks either. Bytes that are counted but were never written show as question marks.
std::string control(HANDLE file, DWORD code, std::string input, size_t size) {
  std::string output(size, '?');
  DWORD count = 0;
  if (!DeviceIoControl(file, code, input.data(), static_cast<DWORD>(input.size()), output.data(),
                       static_cast<DWORD>(size), &count, nullptr))
    return "refused with " + std::to_string(GetLastError());
  return output.substr(0, count);
}

}  // namespace

TEST_F(DeviceFile, WriteWithoutPaperWaitsAndTellsAfterTheCancelWhatTheDeviceHadTaken) {
  HANDLE pipe = open("\\\\?\\prn1\\PIPE00", FILE_FLAG_OVERLAPPED, GENERIC_WRITE);
  Later page;
  page.write(pipe, std::string(1000, 'a') + std::string(3000, 'b'));
  // The device takes 1000 of the 4000 bytes, so the transfer has not ended and the write must stay
  // pending.
  auto taken = device.take(kPrintData, kSoon, 1000);
  ASSERT_TRUE(taken);
  EXPECT_EQ(taken->bytes, std::string(1000, 'a'));
  EXPECT_FALSE(taken->isEnd);
  device.hold(kPrintData, true);
  EXPECT_FALSE(device.take(kPrintData, 1ms));
  EXPECT_FALSE(page.hasEnded());
  EXPECT_EQ(page.end(false).code, ERROR_IO_INCOMPLETE);

  // CancelIo looks only at calls of its own thread. It succeeds here although it finds none, and
  // the page goes on waiting.
  std::thread([&] { EXPECT_TRUE(CancelIo(pipe)) << "which has started nothing on this thread"; }).join();
  EXPECT_FALSE(page.hasEnded());
  EXPECT_TRUE(CancelIo(pipe));
  EXPECT_TRUE(page.hasEnded());
  // The record tells both: that the write was cancelled, and that 1000 bytes had gone before.
  EXPECT_EQ(page.end(), (Outcome{ERROR_OPERATION_ABORTED, std::string(1000, 'a')}));

  device.hold(kPrintData, false);
  page.write(pipe, "next");
  EXPECT_EQ(device.take(kPrintData, kSoon)->bytes, "next") << "the cancelled rest is gone";
  EXPECT_EQ(page.end(), (Outcome{0, "next"}));
  CloseHandle(pipe);
}

TEST_F(DeviceFile, ReadNeverJoinsTwoTransfersAndLeavesTheRestOfALongOne) {
  HANDLE pipe = open("\\\\?\\SCAN1\\1");
  for (auto transfer : {"12345678abc", "", "next"}) device.send(kImage, transfer);
  // Reads of 8 bytes split the 11 of the first transfer into 8 and 3. The second read has room for
  // 5 more but stops at the transfer's end, and the empty transfer is a read of its own with 0
  // bytes.
  for (auto expected : {"12345678", "abc", "", "next"}) EXPECT_EQ(read(pipe, 8), (Outcome{0, expected}));
  CloseHandle(pipe);
}

TEST_F(DeviceFile, BarePathReadsAndWritesToo) {
  HANDLE scanner = open("\\\\?\\scan1", FILE_FLAG_OVERLAPPED);
  Later request, image;
  // The read is started first and still waits while the write goes through: neither holds up the
  // other on their one connection.
  image.read(scanner);
  request.write(scanner, "go");
  EXPECT_EQ(device.take(kScanRequests, kSoon)->bytes, "go");
  device.send(kImage, "line");
  EXPECT_EQ(image.end(), (Outcome{0, "line"}));
  EXPECT_EQ(request.end(), (Outcome{0, "go"}));
  CloseHandle(scanner);
}

TEST_F(DeviceFile, EachHandleOfAPanelHasItsOwnReports) {
  HANDLE first = open("\\\\?\\hid1");
  // Sent before the second handle is open, so only the first gets it.
  device.send(kButtons, "copy");
  HANDLE second = open("\\\\?\\hid1");
  device.send(kButtons, "scan");
  EXPECT_EQ(read(first), (Outcome{0, "copy"}));
  EXPECT_EQ(read(first), (Outcome{0, "scan"}));
  EXPECT_EQ(read(second), (Outcome{0, "scan"}));
  CloseHandle(first);
  CloseHandle(second);
}

TEST_F(DeviceFile, ClosingAHandleEndsWhatWaitsOnIt) {
  // The best of 20 rounds counts, as a busy machine may delay single ones. Adding 0ns makes the
  // type nanoseconds.
  auto best = 1h + 0ns;
  for (int round = 0; round < 20; ++round) {
    HANDLE pipe = open("\\\\?\\prn1\\PIPE01", 0, GENERIC_READ);
    std::chrono::steady_clock::time_point ended;
    std::thread reader([&] {
      EXPECT_EQ(read(pipe), (Outcome{ERROR_OPERATION_ABORTED, ""}));
      ended = std::chrono::steady_clock::now();
    });
    EXPECT_TRUE(device.waitForReader(kReplies, kSoon));
    auto closed = std::chrono::steady_clock::now();
    EXPECT_TRUE(CloseHandle(pipe));
    // Only after the join may `ended` be read, which the other thread writes.
    reader.join();
    best = std::min<std::chrono::nanoseconds>(best, ended - closed);
  }
  // Far below kBusPatience: a close that had to wait until the device's time was up would take 2
  // seconds.
  EXPECT_LT(best, 10ms);

  // Who has only the record left still learns how the call ended.
  HANDLE pipe = open("\\\\?\\prn1\\PIPE01", FILE_FLAG_OVERLAPPED, GENERIC_READ);
  Later reply;
  reply.read(pipe);
  CloseHandle(pipe);
  // No wait is needed: closing returns only when the handle's calls have completed.
  EXPECT_TRUE(reply.hasEnded());
  EXPECT_EQ(reply.end(), (Outcome{ERROR_OPERATION_ABORTED, ""}));
}

TEST_F(DeviceFile, CancelIoExEndsPlainCallsOfOtherThreads) {
  HANDLE pipe = open("\\\\?\\prn1\\PIPE01");
  // Nothing is pending yet, and unlike CancelIo this call reports that as an error.
  EXPECT_FALSE(CancelIoEx(pipe, nullptr));
  EXPECT_EQ(GetLastError(), ERROR_NOT_FOUND);
  std::thread reader([&] { EXPECT_EQ(read(pipe), (Outcome{ERROR_OPERATION_ABORTED, ""})); });
  EXPECT_TRUE(device.waitForReader(kReplies, kSoon));
  EXPECT_TRUE(CancelIoEx(pipe, nullptr));
  reader.join();
  // The cancelled read has taken nothing, so these bytes are there for the next one.
  device.send(kReplies, "later");
  EXPECT_EQ(read(pipe), (Outcome{0, "later"}));
  CloseHandle(pipe);
}

TEST_F(DeviceFile, RefusalsHaveTheirCode) {
  for (auto path : {"\\\\?\\prn2", "\\\\?\\prn1\\PIPE02", "\\\\?\\prn1\\0", "\\\\?\\", "\\\\.\\Usbscan0"}) {
    EXPECT_EQ(open(path), INVALID_HANDLE_VALUE) << path;
    EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND) << path;
  }
  HANDLE out = open("\\\\?\\prn1\\PIPE00"), in = open("\\\\?\\prn1\\PIPE01", 0, GENERIC_READ);
  // A handle without the right to read would give ERROR_ACCESS_DENIED, so this refusal comes from
  // the device. The write to `in` below is already refused by DeviceFile.
  EXPECT_EQ(read(out).code, ERROR_INVALID_FUNCTION);
  EXPECT_FALSE(WriteFile(in, "x", 1, nullptr, nullptr));
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  EXPECT_FALSE(ReadFile(in, nullptr, 1, nullptr, nullptr));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_USER_BUFFER);
  EXPECT_EQ(control(in, 0x12345678, "", 8), "refused with 1");
  CloseHandle(in);
  CloseHandle(out);
  EXPECT_EQ(read(in).code, ERROR_INVALID_HANDLE);
  EXPECT_FALSE(CancelIo(in));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
}

TEST_F(DeviceFile, TellsWhatItIs) {
  HANDLE printer = open("\\\\?\\prn1", 0, GENERIC_WRITE), scanner = open("\\\\?\\scan1");
  // The first two bytes are the length, high byte first, and count themselves: 2 + 22 characters =
  // 24, or 0x18.
  EXPECT_EQ(control(printer, IOCTL_USBPRINT_GET_1284_ID, std::string(16, '\0'), 1024),
            "\0\x18MFG:Vorn;CMD:CPDNPA00;"s);
  auto descriptor = [&](char type, char index, size_t size) {
    return control(scanner, IOCTL_GET_USB_DESCRIPTOR, {type, index, 9, 4}, size);
  };
  std::string device = descriptor(1, 0, 18), configuration = descriptor(2, 0, 9);
  ASSERT_EQ(device.size(), 18u);
  // Vendor 0x12AB and product 0x0042, each with its low byte first.
  EXPECT_EQ(device.substr(8, 4), "\xAB\x12\x42\0"s);
  // Byte 16 is the index of the serial number's string. Its descriptor has 2 bytes in front and 4
  // characters of 2 bytes: 10, or 0x0A.
  EXPECT_EQ(descriptor(3, device[16], 259), "\x0A\x03\x41\0\x42\0\x31\0\x32\0"s);
  ASSERT_EQ(configuration.size(), 9u);
  // Only 4 bytes are asked for, but the first still tells the full length, 0x2C = 44, from which a
  // caller learns how much to ask for.
  EXPECT_EQ(descriptor(3, configuration[6], 4), "\x2C\x03S\0"s);
  EXPECT_EQ(descriptor(3, 9, 259), "refused with 1");
  // A count of 2, then 8 bytes for each pipe: 4 + 2 * 8 = 20, and 48 zeros fill up the 68.
  EXPECT_EQ(control(scanner, IOCTL_GET_PIPE_CONFIGURATION, "", 68),
            "\x02\0\0\0\x40\0\x02\0\x02\0\0\0\x40\0\x81\0\x02\0\0\0"s + std::string(48, '\0'));
  CloseHandle(scanner);
  CloseHandle(printer);
}

TEST_F(DeviceFile, PanelTellsWhatItIs) {
  HANDLE panel = open("\\\\?\\hid1");
  HIDD_ATTRIBUTES attributes{};
  EXPECT_TRUE(HidD_GetAttributes(panel, &attributes));
  EXPECT_EQ(attributes.VendorID, 0x12AB);
  EXPECT_EQ(attributes.ProductID, 0x0042);
  WCHAR serialNumber[5] = u"????";
  // The size is in bytes: 4 characters and the final zero need 5 * 2 = 10, so 9 is too small.
  EXPECT_FALSE(HidD_GetSerialNumberString(panel, serialNumber, 9));
  EXPECT_TRUE(HidD_GetSerialNumberString(panel, serialNumber, 10));
  EXPECT_EQ(std::u16string(serialNumber), u"AB12");
  PHIDP_PREPARSED_DATA data;
  ASSERT_TRUE(HidD_GetPreparsedData(panel, &data));
  HIDP_CAPS capabilities;
  EXPECT_EQ(HidP_GetCaps(data, &capabilities), HIDP_STATUS_SUCCESS);
  EXPECT_EQ(capabilities.InputReportByteLength, 8);
  EXPECT_TRUE(HidD_FreePreparsedData(data));
  CloseHandle(panel);
  EXPECT_FALSE(HidD_GetAttributes(panel, &attributes));
  EXPECT_FALSE(HidD_GetPreparsedData(panel, &data));
}

// The number in the name is the port, not the order of plugging: the only device sits at port 3,
// and only Usbscan3 opens.
TEST(ScannerOn98, OpensByItsNumber) {
  UsbDevice device;
  device.plug(
      {.vendor = 1, .product = 2, .serialNumber = "", .port = 3, .interfaces = {{UsbClass::kScanner}}});
  for (int i = 0; i < 5; ++i) {
    HANDLE scanner = open(("\\\\.\\Usbscan" + std::to_string(i)).c_str());
    EXPECT_EQ(scanner != INVALID_HANDLE_VALUE, i == 3) << i;
    CloseHandle(scanner);
  }
}
