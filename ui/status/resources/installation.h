/*
 * Names by number the templates, controls, strings and bitmaps that the installation wizard asks
 * of the resource libraries. The same number may serve several kinds: 6059 is both the control of
 * the second step and the string for the printer step. A change here needs the same change in the
 * resources. Some strings are reached by adding an index to the first of a run, so such a run must
 * stay unbroken.
 */
#pragma once
#include "ui/status/resources/dialogs.h"

// The pages and dialogs of the wizard that installs.

// ---- all pages --------------------------------------------------------------------------------------------

#define IDC_CONTINUE 6000
#define IDC_EXIT 6001
#define IDC_BACK 6002
#define IDC_INSTALL_HELP 6003
#define IDC_INSTALL_TITLE 6057
#define IDC_REGISTRATION_LINK 6004
#define IDS_CONTINUE 6047
#define IDS_BACK 6327
#define IDS_INSTALL_TITLE 6153
#define IDB_EXIT_OFF 6117
#define IDB_BACK 6114
#define IDB_BACK_DOWN 6113

// Where the wizard is.
#define IDC_STEPS 6049
#define IDC_STEP_MARK 6107
#define IDC_STEPS_NAME 6138
#define IDC_STEP_1 6058
#define IDC_STEP_2 6059
#define IDC_STEP_3 6060
#define IDC_STEP_4 6061
// The steps are no run: IDC_STEP_1 + 4 would be 6062, which is IDC_ALIGN_CARTRIDGE.
#define IDC_STEP_5 6229
#define IDS_STEP_PRINTER 6059
#define IDS_STEP_ALIGNMENT 6060
#define IDS_STEP_PROGRAMS 6061
#define IDS_STEP_SUPPORT 6062
#define IDS_STEP_REGISTRATION 6511
#define IDB_STEPS 6106
#define IDB_STEPS_FROM_RIGHT 6111
#define IDB_STEP_MARK 6225

// ---- the pages, in their order ----------------------------------------------------------------------------

#define IDD_INSTALL_START 6094

// One for each way of aligning.
#define IDD_ALIGN_LATER 6095
#define IDD_ALIGN_NOTHING 6241
#define IDD_ALIGN_BY_ITSELF 6369
#define IDD_ALIGN_PHOTO 6242
#define IDD_ALIGN_SINGLE 6348
// The values do not count upwards: 1096 + 1 is the fourth, not the second. The arrows below have
// the same order, each 36 above its value, as 1135 is for 1099.
#define IDC_ALIGN_VALUE_1 1096
#define IDC_ALIGN_VALUE_2 1099
#define IDC_ALIGN_VALUE_3 1098
#define IDC_ALIGN_VALUE_4 1097
#define IDC_ALIGN_ARROWS_1 1132
#define IDC_ALIGN_ARROWS_2 1135
#define IDC_ALIGN_ARROWS_3 1134
#define IDC_ALIGN_ARROWS_4 1133
#define IDC_ALIGN_TEXT 6054
#define IDC_ALIGN_QUESTION 6055
#define IDC_ALIGN_HINT 6067
#define IDC_ALIGN_CARTRIDGE 6062
#define IDC_ALIGN_PAGE 6121
#define IDS_ALIGN_TITLE 6072
#define IDS_ALIGN_TEXT 6064
#define IDS_ALIGN_QUESTION 6065
#define IDS_ALIGN_HINT 6329
#define IDB_ALIGN_PAGE 6234
#define IDB_ALIGN_PHOTO 6244
#define IDB_ALIGN_COLOUR 6367
#define IDB_ALIGN_BLACK 6368

// The programs that come with the printer, and their languages.
#define IDD_LANGUAGES 6479
#define IDC_PROGRAMS_HEADING 6068
#define IDC_USE_APP1 6238
// A program's language control has the number of its label less 2, as 6215 for 6217, but the four
// labels are no run.
#define IDC_APP1_LABEL 6217
#define IDC_APP1_LANGUAGE 6215
#define IDC_APP2_LABEL 6216
#define IDC_APP2_LANGUAGE 6214
#define IDC_APP3_LABEL 6242
#define IDC_APP3_LANGUAGE 6240
#define IDC_APP4_LABEL 6243
#define IDC_APP4_LANGUAGE 6241
#define IDS_PROGRAMS_HEADING 6582
// Takes 8097 to 8100, so no other string may go there.
#define IDS_APP_LABELS 8097  // four

#define IDD_INSTALL_SUPPORT 6097
#define IDD_INSTALL_CONNECT 7112
#define IDD_INSTALL_REGISTRATION 6476
#define IDD_ARE_YOU_SURE 6480
#define IDD_INSTALL_END 6096
#define IDS_DECLINE 6601
#define IDS_NOT_NOW 6605
#define IDC_PLACE_ICON 6236
#define IDC_START_PROGRAM 6237
#define IDD_CONGRATULATIONS 6102
#define IDC_END_TEXT 6005
#define IDS_WITHOUT_PROGRAMS 9010
#define IDS_MISSING_PROGRAMS 9011
// Takes 9013 to 9018. The wizard adds a program's index to it, so program 2 has its name in 9015.
#define IDS_PROGRAM_NAMES 9013  // six

// ---- dialogs while programs are installed -----------------------------------------------------------------

#define IDD_INSTALL_APP 6481
#define IDC_INSTALL_TEXT 6200
#define IDS_INSTALL_APP0 8092
#define IDS_INSTALL_APP1 8093
#define IDS_INSTALL_APP2 8094
#define IDS_INSTALL_APP3 8095
#define IDS_INSTALL_APP4 8096
// It stands apart from the five before it, as 8092 + 5 is already IDS_APP_LABELS.
#define IDS_INSTALL_APP5 8104
#define IDD_FAX_CONFIRMATION 6422
#define IDD_CD_CONFIRMATION 6516
#define IDC_DISC_IS_IN 6036
#define IDD_FAX_ERROR 7122
#define IDS_FAX_ERROR_1 6602
#define IDS_FAX_ERROR_2 6603
#define IDS_FAX_ERROR 6604
