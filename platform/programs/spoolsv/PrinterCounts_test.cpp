/*
 * Tests writeCount first with calls that it must refuse and then with one that it must carry out.
 * Three files begin with the same bytes, and comparing them after the refusals shows that none of
 * these wrote anything. The successful call has to come last, since it changes kFile.
 */
#include "platform/programs/spoolsv/PrinterCounts.h"

#include <gtest/gtest.h>
#include <windows.h>

#include <fstream>

#include "platform/computer/Computer.h"

namespace platform {
namespace {

constexpr char kFile[] = "C:\\WINDOWS\\counts.ini", kSection[] = "Vorn X100 Series, USB001";

// Whoever prints can say what he likes here.
TEST(PrinterCounts, AreAllThatStrangersCanWrite) {
  // The two sections differ only in the port, so a count that went to the neighbour would show.
  const std::string before = "[Vorn X100 Series, USB001]\r\nNU=1\r\n[Vorn X100 Series, USB002]\r\nNU=1\r\n";
  auto put = [&](const char* file) { std::ofstream(Computer::own().file(file), std::ios::binary) << before; };
  for (const char* file : {kFile, "C:\\WINDOWS\\counts.txt", "C:\\counts.ini"}) put(file);
  PrinterSettings printer;
  printer.name = "Office";
  printer.port = "USB001";
  // Each row spoils one argument and keeps the others good. The section with line breaks still
  // ends in ", USB001", so it passes the comparison with the port and only the check of its
  // characters stops it.
  const struct {
    const char *file, *section, *key, *value;
  } kRefused[] = {
      {"C:\\WINDOWS\\missing.ini", kSection, "TP", "7"},
      {"C:\\WINDOWS\\counts.txt", kSection, "TP", "7"},
      {"C:\\counts.ini", kSection, "TP", "7"},
      {"C:\\WINDOWS\\..\\counts.ini", kSection, "TP", "7"},
      {"C:\\WINDOWS\\system32/../counts.ini", kSection, "TP", "7"},
      {kFile, "Vorn X100 Series, USB002", "TP", "7"},
      {kFile, "windows", "TP", "7"},
      {kFile, "windows]\r\nrun=x\r\n[x, USB001", "TP", "7"},
      {kFile, kSection, "run=x\r\n", "7"},
      {kFile, kSection, "TP", "C:\\x.exe"},
      {kFile, kSection, "TP", ""},
  };
  for (const auto& [file, section, key, value] : kRefused)
    EXPECT_EQ(writeCount(printer, file, section, key, value), ERROR_ACCESS_DENIED)
        << file << ' ' << section << ' ' << key << ' ' << value;
  EXPECT_EQ(writeCount({}, kFile, kSection, "TP", "7"), ERROR_ACCESS_DENIED) << "it was deleted";
  for (const char* file : {kFile, "C:\\WINDOWS\\counts.txt", "C:\\counts.ini"})
    EXPECT_EQ(Computer::own().read(file), before) << file;

  EXPECT_EQ(writeCount(printer, kFile, kSection, "TP", "7"), ERROR_SUCCESS);
  char value[8];
  GetPrivateProfileStringA(kSection, "TP", "", value, sizeof value, kFile);
  EXPECT_STREQ(value, "7");
}

}  // namespace
}  // namespace platform
