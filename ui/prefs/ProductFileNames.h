#pragma once
// What the files, keys and folders of the product are called, as every library of windows has them: each with its own
// prefix and model. These are the preferences'.

#define FILE_PREFIX "vrkb"
#define BRAND "Vorn"
#define MODEL "Photo AIO Printer 310"

namespace kiv {

struct ProductFileNames {
  // Beside the library.
  static constexpr char DriverHelpFile[] = FILE_PREFIX "drv.hlp";
  static constexpr char TsaHelpFile[] = FILE_PREFIX "tsa.hlp";
  static constexpr char SiblingHelpFile[] = FILE_PREFIX "copy.hlp";
  static constexpr char StatusProgramFile[] = FILE_PREFIX "rlqx.exe";
  static constexpr char StatusProgramBase[] = FILE_PREFIX "rlqx";
  static constexpr char StatusProgramArgs[] = "/M=" BRAND " " MODEL " /T=100 /L=a";
  static constexpr char StatusResourceDll[] = FILE_PREFIX "tsar.dll";
  static constexpr char UtilityDllFile[] = FILE_PREFIX "util.dll";
  static constexpr char FaxSetupProgram[] = "Tlfaxset.exe";

  // Windows of the help program.
  static constexpr char HelpWindowMain[] = ">main2";
  static constexpr char HelpWindowHowTos[] = ">howtos";
  static constexpr char HelpWindowCueCard[] = ">cue card";
  static constexpr char HelpWindowStatus[] = ">status";

  // Looks of the job status window.
  static constexpr char SkinDllFile[] = FILE_PREFIX "sk0.dll";
  static constexpr char SkinPrefix[] = FILE_PREFIX "sk";
  static constexpr char SkinDllBase[] = "qn1skn";
  static constexpr char DllExtension[] = ".dll";
  static constexpr char SkinFolder[] = "\\QnlSkins\\";

  // Pages that clean, align and test the printer, some of them for several of its cartridges.
  static constexpr const char* MaintenancePrintFiles[] = {
      FILE_PREFIX "albu.out", FILE_PREFIX "albi.out", FILE_PREFIX "cln.out",  FILE_PREFIX "cln.out",
      FILE_PREFIX "phcl.out", FILE_PREFIX "cln.out",  FILE_PREFIX "kcln.out", FILE_PREFIX "ccln.out",
      FILE_PREFIX "kaln.out", FILE_PREFIX "caln.out", FILE_PREFIX "kaln.out", FILE_PREFIX "caln.out",
      FILE_PREFIX "phal.out", FILE_PREFIX "algn.out", FILE_PREFIX "aual.out", FILE_PREFIX "phau.out",
      FILE_PREFIX "kau.out",  FILE_PREFIX "cau.out",  FILE_PREFIX "mcal.out"};
  static constexpr char PrintFileExtension[] = FILE_PREFIX ".out";

  // Pages and pictures that programs show.
  static constexpr char SuppliesPageFile[] = FILE_PREFIX "sply.htm";
  static constexpr char TechSupportPageFile[] = FILE_PREFIX "tcsp.htm";
  static constexpr char ContactPageFile[] = "contact.htm";
  static constexpr char ThankYouPicture[] = "thankyoupage.bmp";

  // Names, folders and keys. Nothing stands between the brand and "Inkjet": installations have it so.
  static constexpr char BrandName[] = BRAND;
  static constexpr char ModelShortName[] = MODEL;
  static constexpr char ModelName[] = BRAND " " MODEL;
  static constexpr char ModelFolder[] = "\\" BRAND " " MODEL "\\";
  static constexpr char ProductRegistryRoot[] = "Software\\" BRAND "Inkjet\\" MODEL "\\";
  static constexpr char DriversFolder[] = "Drivers\\";
  static constexpr char SpoolDriversDir[] = "\\spool\\drivers\\w32x86\\";
  static constexpr char SpoolDriversDir2[] = "spool\\drivers\\w32x86\\2\\";
  static constexpr char SpoolDriversDir3[] = "spool\\drivers\\w32x86\\3\\";
};

/// Keys and libraries of the system.
struct SharedPathConstants {
  static constexpr char GuiSubKey[] = "\\GUI\\";
  static constexpr char PrintersSubKey[] = "Printers\\";
  static constexpr char PrintersKeyPath[] = "SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\";
  static constexpr char PrintersKeyPathAlt[] = "System\\CurrentControlSet\\control\\Print\\Printers\\";
  static constexpr char PrinterDriverDataSubKey[] = "\\PrinterDriverData";
  static constexpr char OriginalFriendlyNameValue[] = "OriginalFriendlyName";
  static constexpr char WindowsCurrentVersionKey[] = "SOFTWARE\\Microsoft\\Windows\\CurrentVersion";
  static constexpr char Advapi32Dll[] = "advapi32.dll";
};

}  // namespace kiv

#undef FILE_PREFIX
#undef BRAND
#undef MODEL
