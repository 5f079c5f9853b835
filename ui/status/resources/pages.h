/*
 * Gives the numbers by which the main window, its pages and the texts about the printer, its paper
 * and its cartridges are found in the resource libraries. Templates, controls, strings and bitmaps
 * are counted separately, so one number can stand for several things: 6042 is the home tab, the
 * help button and the main title. Controls need to differ only within one window. The numbers must
 * agree with the resources, and some groups keep a fixed distance or a gap that has to survive a
 * change.
 */
#pragma once
#include "ui/status/resources/resource.h"

// The main window and its pages. What several pages have comes first.

#define IDC_FRAME 6013
#define IDC_RAIL 6161
#define IDB_FRAME 6014
#define IDB_RAIL 6338

// ---- main window ------------------------------------------------------------------------------------------

#define IDC_HOME_TAB 6042
#define IDC_FEATURES_TAB 6043
#define IDC_TROUBLE_TAB 6044
#define IDC_INK_TAB 6045
#define IDC_CONTACT_TAB 6046
#define IDC_ADVANCED_TAB 6047

// The three pictures of a tab have no common distance. Less 2 leads from the features tab, 6011,
// to its pressed picture, 6009, but from the home tab, 6008, to 6006, which is the advanced tab.
#define IDB_HOME_TAB 6008
#define IDB_HOME_TAB_HOT 6007
// IDB_COLOURS in resource.h has this number too, and the resource test looks for the colours in
// tsar.dll. So it matters which library is asked for 6025.
#define IDB_HOME_TAB_DOWN 6025
#define IDB_FEATURES_TAB 6011
#define IDB_FEATURES_TAB_HOT 6010
#define IDB_FEATURES_TAB_DOWN 6009
#define IDB_TROUBLE_TAB 6016
#define IDB_TROUBLE_TAB_HOT 6013
#define IDB_TROUBLE_TAB_DOWN 6012
#define IDB_INK_TAB 6019
#define IDB_INK_TAB_HOT 6018
#define IDB_INK_TAB_DOWN 6017
#define IDB_CONTACT_TAB 6022
#define IDB_CONTACT_TAB_HOT 6021
#define IDB_CONTACT_TAB_DOWN 6020
#define IDB_ADVANCED_TAB 6006
#define IDB_ADVANCED_TAB_HOT 6024
#define IDB_ADVANCED_TAB_DOWN 6023

#define IDS_HOME_TIP 6020
#define IDS_FEATURES_TIP 6021
#define IDS_TROUBLE_TIP 6022
// The one ink tab has two tips, for tanks and for cartridges, just as there are two ink pages.
#define IDS_TANKS_TIP 6023
#define IDS_CARTRIDGES_TIP 6306
#define IDS_CONTACT_TIP 6024
#define IDS_ADVANCED_TIP 6025

#define IDS_MAIN_TITLE 6042
#define IDS_NO_PRINTER 6513

// ---- home -------------------------------------------------------------------------------------------------

#define IDD_HOME 6700
// Here 1 and 2 are a status and a need, though Windows gives the same values to IDOK and IDCANCEL,
// which the windows of maintenance.h use for their buttons.
#define IDC_STATUS 1
#define IDC_NEED 2
#define IDC_UPPER_PAPER 3
#define IDC_LOWER_PAPER 4
#define IDC_CARTRIDGE_1 5
#define IDC_CARTRIDGE_2 6
#define IDC_CARTRIDGE_NAME_1 7
#define IDC_CARTRIDGE_NAME_2 8
#define IDC_LEVEL_1 9
#define IDC_LEVEL_2 10
#define IDC_SIGN 11
// On the home, features, troubleshooting, ink and contact pages alike, 12 is a heading.
#define IDC_CARTRIDGES_HEADING 12
#define IDC_PAPER_HEADING 13

// These four are also the numbers of templates, 6701 being the features page, but a bitmap and a
// dialog of one number do not meet.
#define IDB_READY 6701
#define IDB_WORKING 6702
#define IDB_NEEDS_YOU 6703
#define IDB_SILENT 6704
#define IDS_LEVEL 6801

// ---- features ---------------------------------------------------------------------------------------------

#define IDD_FEATURES 6701
#define IDC_LIST_1 1
#define IDC_LIST_2 2
#define IDC_LIST_3 3
#define IDC_FEATURES_HEADING 12
// Each list has the texts from here on, up to the first that is missing.
#define IDS_LIST_1 6810
// The lists start ten apart and need a gap at their end, so each can have nine texts at most. Were
// 6819 filled as well, reading from 6810 would run on into this list. The third is bounded in the
// same way by IDS_ADVICE_READY, 6840.
#define IDS_LIST_2 6820
#define IDS_LIST_3 6830

// ---- troubleshooting --------------------------------------------------------------------------------------

#define IDD_TROUBLE 6702
#define IDC_ADVICE 3
#define IDC_MORE_ADVICE 4
#define IDC_CANCEL_JOB 5
#define IDC_RESUME_JOB 6
#define IDC_JOB_HEADING 12
#define IDS_NOTHING_PRINTED 6853
#define IDS_NOTHING_PAUSED 6854

// For the five states from ready to asked, the further advice is 5 above the first: silent has
// 6843 and 6848.
#define IDS_ADVICE_READY 6840
#define IDS_ADVICE_WORKING 6841
#define IDS_ADVICE_NEEDS_YOU 6842
#define IDS_ADVICE_SILENT 6843
#define IDS_ADVICE_ASKED 6844
#define IDS_MORE_READY 6845
#define IDS_MORE_WORKING 6846
#define IDS_MORE_NEEDS_YOU 6847
#define IDS_MORE_SILENT 6848
#define IDS_MORE_ASKED 6849
// The replaced printer breaks that rule, its two texts being neighbours: the numbers up to 6849
// are taken, and 6850 is IDS_SUPPORT.
#define IDS_ADVICE_REPLACED 6858
#define IDS_MORE_REPLACED 6859

// ---- ink --------------------------------------------------------------------------------------------------

#define IDD_TANK_PAGE 6703
// The controls below are listed once for both ink pages.
#define IDD_CARTRIDGE_PAGE 6704
#define IDC_SUPPLIES 1
#define IDC_INSTALL 2
#define IDC_ALIGN_INK 3
#define IDC_CLEAN_INK 4
#define IDC_ORDER_INK 5
#define IDC_VERIFY 6
#define IDC_INK_HEADING 12
#define IDC_ORDER_INK_TEXT 13

// ---- contact ----------------------------------------------------------------------------------------------

#define IDD_CONTACT 6705
#define IDC_SUPPORT 1
#define IDC_TECHNICIANS 2
#define IDC_CONTACT_HEADING 12
#define IDS_SUPPORT 6850
#define IDS_TECHNICIANS 6851

// ---- advanced ---------------------------------------------------------------------------------------------

#define IDD_ADVANCED 6069
#define IDC_SOFTWARE_TEXT 6040
#define IDC_ADVANCED_HEADING 6041
#define IDC_NETWORK_HEADING 6168
#define IDC_PRINTING_HEADING 6169
#define IDC_SOFTWARE_HEADING 6175
#define IDC_APPLICATION_HEADING 6588
#define IDC_VERSIONS_TEXT 6180
#define IDC_JOB_WINDOW_TEXT 6176
#define IDC_DOS_TEXT 6178
#define IDC_NETWORK_TEXT 6179
#define IDC_UPDATE_TEXT 6177
#define IDC_PARTICIPATION_TEXT 7108
#define IDC_SOFTWARE_LINK 6083
#define IDC_APPLICATION_LINK 6587
#define IDC_DOS 6035
#define IDC_JOB_WINDOW 6036
#define IDC_WEB_UPDATE 6037
#define IDC_NETWORK 6038
#define IDC_VERSIONS 6039
#define IDC_PARTICIPATION 7107
#define IDC_ONE_WAY 6099
// Two of these show, or three; what they do depends on which.
#define IDC_COMMON_CLOSE 6043
// The four common buttons have the numbers of the features, home, troubleshooting and ink tabs, so
// a control must be looked up in the right window.
#define IDC_COMMON_HELP 6042
#define IDC_COMMON_OK 6044
#define IDC_COMMON_CANCEL 6045

#define IDB_TOOL_BUTTON 6190
#define IDB_TOOL_BUTTON_DOWN 6191
#define IDB_COMMON_BUTTON 6331
#define IDB_COMMON_BUTTON_DOWN 6332

// Strings 1 to 3 do not touch the controls 1 to 3 of other pages, since strings are counted by
// themselves.
#define IDS_SOFTWARE_TEXT 1
#define IDS_ADVANCED_HEADING 2
#define IDS_SOFTWARE_LINK 3
#define IDS_NETWORK_HEADING 6357
#define IDS_PRINTING_HEADING 6349
#define IDS_SOFTWARE_HEADING 6350
#define IDS_VERSIONS_TEXT 6351
#define IDS_JOB_WINDOW_TEXT 6355
#define IDS_JOB_WINDOW_SILENT_TEXT 6583
#define IDS_DOS_TEXT 6353
#define IDS_NETWORK_TEXT 6352
#define IDS_UPDATE_TEXT 6354
#define IDS_TAKES_PART 7104
#define IDS_TAKES_NO_PART 7105
#define IDS_MAY_TAKE_PART 7141
// The link's control has this number as well; for IDC_SOFTWARE_LINK and its text, 6083 and 3, that
// does not hold.
#define IDS_APPLICATION_LINK 6587
#define IDS_DOS 58
#define IDS_JOB_WINDOW 6317
#define IDS_UPDATE 6318
#define IDS_NETWORK 6319
#define IDS_VERSIONS 6348
#define IDS_PARTICIPATION 7106
#define IDS_PARTICIPATION_CHOICE 7140
#define IDS_ONE_WAY 6322
#define IDS_ONE_WAY_QUESTION 6397
#define IDS_ONE_WAY_TITLE 6396
#define IDS_COMMON_CLOSE 6054
#define IDS_COMMON_ORDER 7015

// ---- how the printer is -----------------------------------------------------------------------------------

#define IDS_READY 6016
#define IDS_PRINTING 6017
#define IDS_BUSY 6018
#define IDS_NEEDS_YOU 6157
#define IDS_COPYING 6315
#define IDS_SCANNING 6316
#define IDS_FAXING 6346
#define IDS_STOPPED 6363
#define IDS_IN_USE 6514
#define IDS_ASKED 6852
#define IDS_NO_ANSWER 6019
#define IDS_REPLACED 6856
#define IDS_NOT_KNOWN 6246

// What it needs.
#define IDS_COVER_OPEN 6364
#define IDS_PAPER_JAM 6365
#define IDS_OUT_OF_PAPER 6366
#define IDS_TRAY_EMPTY 7022
#define IDS_REMOVE_PAPER 7023
#define IDS_CHECK_CARTRIDGES 6369
#define IDS_LOOK_AT_PRINTER 6370
#define IDS_IS_IT_ON 6855
#define IDS_IS_IT_NEW 6857

// Its port, behind the printer's name.
#define IDS_PARALLEL_PORT 7035
#define IDS_SERIAL_PORT 7036
#define IDS_NETWORK_PORT 7037
#define IDS_OTHER_PORT 7038
#define IDS_USB_PORT 7039

// The paper in it. Where it cannot tell, these stand there.
#define IDS_PAPER_NOT_SENSED 6247
// In the texts for two trays the lower one is always the upper one plus 1: plain paper has 6518
// and 6519, an empty tray 6556 and 6557. The texts without a tray follow no such rule, so they
// have to be chosen by name.
#define IDS_UPPER_NOT_SENSED 6534
#define IDS_LOWER_NOT_SENSED 6535
#define IDS_PLAIN 6029
#define IDS_COATED 6035
#define IDS_PHOTO 6030
#define IDS_TRANSPARENCY 6551
#define IDS_IRON_ON 6032
#define IDS_CARD 6036
#define IDS_EMPTY 6555
#define IDS_UPPER_PLAIN 6518
#define IDS_UPPER_COATED 6530
#define IDS_UPPER_PHOTO 6520
#define IDS_UPPER_TRANSPARENCY 6522
#define IDS_UPPER_IRON_ON 6524
#define IDS_UPPER_CARD 6532
#define IDS_UPPER_EMPTY 6556
#define IDS_LOWER_PLAIN 6519
#define IDS_LOWER_COATED 6531
#define IDS_LOWER_PHOTO 6521
#define IDS_LOWER_TRANSPARENCY 6523
#define IDS_LOWER_IRON_ON 6525
#define IDS_LOWER_CARD 6533
#define IDS_LOWER_EMPTY 6557

// ---- cartridges -------------------------------------------------------------------------------------------

#define IDS_BLACK_CARTRIDGE 6290
#define IDS_COLOUR_CARTRIDGE 6291
#define IDS_PHOTO_CARTRIDGE 6292
#define IDS_NO_CARTRIDGE 6328
#define IDS_WRONG_CARTRIDGE 6347
// The large cartridges have names of their own, but there is no picture of their own among the
// bitmaps below.
#define IDS_LARGE_BLACK_CARTRIDGE 6407
#define IDS_LARGE_COLOUR_CARTRIDGE 6408
#define IDS_ALTERNATE_CARTRIDGE 6413

// An empty place has one picture for each side, and the two are not neighbours: 6375 and 6378.
#define IDB_NO_CARTRIDGE_1 6375
#define IDB_NO_CARTRIDGE_2 6378
#define IDB_UNKNOWN_CARTRIDGE 6380
#define IDB_BLACK_CARTRIDGE 6381
#define IDB_COLOUR_CARTRIDGE 6382
#define IDB_PHOTO_CARTRIDGE 6383
#define IDB_ALTERNATE_CARTRIDGE 6384
