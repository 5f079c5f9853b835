#define PAGE_BUTTONS 101
#define PAGE_FIELDS 102
#define PAGE_LISTS 103
#define PAGE_VALUES 104
#define PAGE_WINDOWS 105
#define ADD_PORT 1103
#define SELECT_PORT 1041

// Of each pair the second is disabled.
#define OWN_PICTURE 210
#define CHECKED 220
#define MIXED 221
#define DISABLED_CHECKED 222
#define CHOSEN 230
#define DISABLED_CHOSEN 231

#define FIELD 300
#define READ_ONLY 302
#define SECRET 304
#define NUMBER 306
#define NUMBER_ARROWS 308
#define ADDRESS 310
#define CHOICE 312
#define OWN_CHOICE 314
#define LINES 316

#define LIST 400
#define SORTED_LIST 402
#define TABLE 404
#define CHECK_TABLE 406

#define PROGRESS 500
#define FULL_PROGRESS 501
#define SLIDER 502
#define UPRIGHT_SLIDER 504
#define SLIDER_VALUE 506
#define TREE 507
#define CLIP_VIEW 508
#define CLIP_ID 700
#define FIRST_FRAME 701
#define LAST_FRAME 710

#define OPEN_ADD_PORT 600
#define OPEN_SELECT_PORT 601
#define OPEN_FILE 602
#define OPEN_MENU 603
#define SAY_ERROR 610
#define SAY_WARNING 611
#define SAY_INFORMATION 612
#define ASK_QUESTION 613

// In ports.rc.
#define PORT_NAME 1000
#define BY_ADDRESS 1001
#define DEVICES 1013
#define KEEP_JOBS 1028
#define PORTS 1039
