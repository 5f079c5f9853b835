#pragma once
// How a program prints:
//
//   StartDocPrinter  (StartPagePrinter  WritePrinter...  EndPagePrinter)...  EndDocPrinter
//
// The document is queued with the last call, whole or not at all. Then it prints, and outlives program and spooler.

#include "../winbase.h"

struct DOC_INFO_1A {
  LPSTR pDocName;
  LPSTR pOutputFile;
  LPSTR pDatatype;
};
/// Without a datatype the handle's holds, or else the printer's.
struct DOC_INFO_1W {
  LPWSTR pDocName;
  LPWSTR pOutputFile;
  LPWSTR pDatatype;
};

/// Answers the job's id, or 0: 1804 for a datatype that the printer cannot do anything with. With an output file there
/// is no job: what is written goes there as it is.
PLATFORM_API DWORD WINAPI StartDocPrinterA(HANDLE printer, DWORD level, LPBYTE document);
PLATFORM_API DWORD WINAPI StartDocPrinterW(HANDLE printer, DWORD level, LPBYTE document);
PLATFORM_API BOOL WINAPI StartPagePrinter(HANDLE printer);
/// FALSE with 63 when somebody has cancelled the document. A full disk may show only with a later call: 112.
PLATFORM_API BOOL WINAPI WritePrinter(HANDLE printer, LPVOID data, DWORD size, LPDWORD written);
PLATFORM_API BOOL WINAPI EndPagePrinter(HANDLE printer);
/// FALSE when there is no document after all, and no job.
PLATFORM_API BOOL WINAPI EndDocPrinter(HANDLE printer);
/// Instead of EndDocPrinter: forgets the document.
PLATFORM_API BOOL WINAPI AbortPrinter(HANDLE printer);

// On a handle that was opened for a job. Behind the last byte 0 are read.

PLATFORM_API BOOL WINAPI ReadPrinter(HANDLE printer, LPVOID data, DWORD size, LPDWORD read);
/// `isForWriting` is FALSE.
PLATFORM_API BOOL WINAPI SeekPrinter(HANDLE printer, LARGE_INTEGER distance, PLARGE_INTEGER place,
                                     DWORD origin, BOOL isForWriting);
