#pragma once
// The numbers of what the shared dialogs find in the resources of those who open them, for C++ and resource scripts
// alike.

// ---- how the job status window behaves --------------------------------------------------------------------

#define IDD_STATUS_OPTIONS 8023
#define IDC_STYLE_CAPTION 8022
#define IDC_PREVIEW 8025
#define IDC_PREVIOUS_SKIN 8026
#define IDC_NEXT_SKIN 8027
#define IDC_SKINS_LINK 8028
#define IDC_SHOW_CAPTION 8029
#define IDC_SHOW_ALWAYS 8030
#define IDC_SHOW_MINIMIZED 8031
#define IDC_SHOW_NEVER 8032
#define IDC_SOUND_CAPTION 8033
#define IDC_SOUND 8034
#define IDC_INK_NOTICE 8035
// In the help of the status centre, beside which the dialog lies.
#define IDH_SHOW_ALWAYS 71
#define IDH_SHOW_MINIMIZED 72
#define IDH_SHOW_NEVER 73
#define IDH_SKINS 251
#define IDH_SOUND 252
#define IDS_SKINS_LINK 8002
#define IDS_INK_NOTICE 8014
#define IDB_SKINS_LINK 8036
// In each skin.
#define IDB_SKIN_PREVIEW 1015

// ---- versions ---------------------------------------------------------------------------------------------

#define IDD_VERSION 8020
#define IDC_PANEL 8003
#define IDC_UPDATE 8004
#define IDC_UPDATE_NOTE 8005
#define IDC_DETAILS 8006
#define IDC_LEGAL 8007
#define IDC_DETAILS_PANEL 8008
#define IDC_VERSION_CAPTION 8009
#define IDC_VERSION 8010
// Five times a name and the version beside it.
#define IDC_LIBRARY_NAME 8011
#define IDC_LIBRARY_VERSION 8012
#define IDC_SYSTEM_NAME 8013
#define IDC_SYSTEM_VERSION 8014
#define IDC_PREFERENCES_NAME 8015
#define IDC_PREFERENCES_VERSION 8016
#define IDC_STATUS_NAME 8017
#define IDC_STATUS_VERSION 8018
#define IDC_DRIVER_NAME 8020
#define IDC_DRIVER_VERSION 8021
#define IDC_NOTICE 8019
#define IDC_PICTURE 8022
#define IDS_MORE_DETAILS 8000
#define IDS_FEWER_DETAILS 8001
// The language's name, as the update program wants it.
#define IDS_LANGUAGE 8003
#define IDS_NOTICE 8011
#define IDS_DRIVER_NAME 8013
#define IDB_PICTURE 8021

// ---- balloons ---------------------------------------------------------------------------------------------

#define IDD_BALLOON 5285
#define IDD_LARGE_BALLOON 5354
#define IDC_BALLOON_TITLE 5247
#define IDC_BALLOON_TEXT 5248
#define IDC_BALLOON_PICTURE 5349
#define IDB_BALLOON 5323
#define IDB_LARGE_BALLOON 5324
