#pragma once
// The windows that look after the printer, and some small ones. Their buttons are IDOK, which does what the window is
// for, and IDCANCEL, which closes it.

// The pages' titles are the strings of these numbers.
#define IDD_CARTRIDGES 6711
#define IDD_ALIGNMENT 6712
#define IDD_CLEANING 6713
#define IDS_CARTRIDGES_TITLE 6711
#define IDS_ALIGNMENT_TITLE 6712
#define IDS_CLEANING_TITLE 6713

#define IDC_CARTRIDGE_PICTURE_1 5
#define IDC_CARTRIDGE_PICTURE_2 6
#define IDC_CARTRIDGE_NAME_1 7
#define IDC_CARTRIDGE_NAME_2 8
#define IDC_CARTRIDGES_ADVICE 9
#define IDS_CARTRIDGES_ADVICE 9006
#define IDS_ANOTHER_CARTRIDGE 9007
#define IDC_ALIGNMENT_VALUE 3
#define IDC_ALIGN 4
#define IDS_ALIGNMENT_RANGE 9003
#define IDS_NO_SPOOLER 9005
#define IDC_TEST_PAGE 4

#define IDD_PRINT_QUALITY 6515
#define IDD_CALIBRATION 6714

#define IDD_PRINTER_ALERT 6375
#define IDC_ALERT_STATUS 3
#define IDC_ALERT_DETAILS 4

#define IDD_PRINTER_CHOOSER 6163
#define IDC_PRINTERS 3

#define IDD_REGISTRATION 7040
#define IDC_REGISTRATION_TEXT 3
#define IDS_REGISTER 9004
// Its controls are those of the other reminder.
#define IDD_REGISTRATION_REMINDER 7085

#define IDD_NETWORK 6350
#define IDC_NETWORK_ERRORS 3
#define IDC_PEER_TO_PEER 4
