// What the resources of the configuration utility's windows are called, in scripts and in code.

#define IDD_PRINTERS 100
#define IDD_ADDRESS 101
#define IDD_NETWORKS 102

// Of each button: at rest, pressed, disabled.
#define IDB_BUTTON 100
#define IDB_PRINTER 103
#define IDB_BANNER 104
#define IDB_RULE 105

#define IDC_BANNER 1000
#define IDC_PRINTER 1001
#define IDC_RULE 1002
#define IDC_TITLE 1003
#define IDC_STATE 1004
#define IDC_PRINTERS 1005
#define IDC_INSTALL 1006
#define IDC_SEARCH 1007
#define IDC_ADDRESS 1008
#define IDC_NETWORKS 1009
#define IDC_WHOSE_ADDRESS 1010
#define IDC_NEW_ADDRESS 1011
#define IDC_OTHER_NETWORKS 1012

#define IDS_CAPTION 100
#define IDS_INSTALL 101
#define IDS_SEARCH 102
#define IDS_GIVE_ADDRESS 103
#define IDS_NETWORKS 104
#define IDS_CLOSE 105
#define IDS_NAME 106
#define IDS_ADDRESS 107
#define IDS_MODEL 108
#define IDS_NEEDS 109
#define IDS_NEEDS_ADDRESS 110
#define IDS_NEW_PRINTER 111
#define IDS_WHOSE_ADDRESS 112

#define IDS_SEARCHING 120
#define IDS_GIVING_ADDRESS 121
#define IDS_NONE_FOUND 122
#define IDS_CHOOSE 123
#define IDS_FOUND 124
#define IDH_NETWORK_PRINTERS 998

#define IDS_ADDRESS_REFUSED 130
#define IDS_ADDRESS_BUSY 131
#define IDS_ADDRESS_FAILED 132
#define IDS_NO_ADDRESS 133
#define IDS_NO_NETWORK 134
