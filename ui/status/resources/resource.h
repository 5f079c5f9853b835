#pragma once
// The numbers of what the status centre finds in its two resource libraries. What belongs to single windows stands in
// dialogs.h, installation.h, maintenance.h and pages.h, the topics of the help in help.h.

#define IDD_MAIN 6000

// The pressed home button, and the colours of every window.
#define IDB_COLOURS 6025
#define IDB_BUTTON 6067
#define IDB_BUTTON_DOWN 6068
#define IDI_STATUS 6071

// Sizes of texts in points: of running text, of large titles, of headings.
#define IDS_TEXT_SIZE 8004
#define IDS_TITLE_SIZE 8006
#define IDS_HEADING_SIZE 8008

// Ink levels, in the order in which the record has them.
#define IDC_TANK_1 2026
#define IDC_TANK_2 2025
#define IDC_TANK_3 2027
#define IDC_TANK_4 2028

// What the installation puts on the desktop and into the menu of programs
#define IDS_STATUS_SHORTCUT 6152
#define IDS_USER_GUIDE 7117
#define IDS_ALL_IN_ONE_SHORTCUT 8063
#define IDS_LAUNCHPAD_SHORTCUT 8106
