// Rows of a dialog's table: kind, number, place. In a dialog the earlier controls lie on top and come first for Tab.

#define FONT_AND_STYLE FONT 8, "MS Shell Dlg"
#define WINDOW(title) \
  STYLE DS_MODALFRAME | WS_POPUP | WS_CAPTION | WS_SYSMENU CAPTION title FONT_AND_STYLE BEGIN
// These show when their owner says so. A menu has no frame of the system: it draws its own.
#define MENU STYLE WS_POPUP FONT_AND_STYLE BEGIN
#define PAGE STYLE WS_CHILD FONT_AND_STYLE BEGIN

// Texts of one line and of several. What a picture, a panel or a line covers is not seen itself.
#define LINE(text, id, x, y, w, h) CONTROL text, id, "Static", SS_LEFTNOWORDWRAP | WS_GROUP, x, y, w, h
#define TEXT(text, id, x, y, w, h) CONTROL text, id, "Static", SS_LEFT | WS_GROUP, x, y, w, h
#define PLACE(id, x, y, w, h) CONTROL "", id, "Static", NOT WS_VISIBLE, x, y, w, h

// Of a menu, and a band that explains itself. A STATIC with SS_NOTIFY takes the mouse from its dialog.
#define ITEM(id, x, y, w, h) \
  CONTROL "", id, "Static", SS_NOTIFY | SS_LEFTNOWORDWRAP | SS_CENTERIMAGE, x, y, w, h
#define HOT_SPOT(id, x, y, w, h) CONTROL "", id, "Static", SS_LEFTNOWORDWRAP, x, y, w, h

// Buttons that the program draws. Those beside a choice only repeat it: Tab passes them by.
#define DRAWN(id, x, y, w, h) CONTROL "", id, "Button", BS_OWNERDRAW | WS_TABSTOP | WS_GROUP, x, y, w, h
#define BESIDE(id, x, y, w, h) CONTROL "", id, "Button", BS_OWNERDRAW | WS_GROUP, x, y, w, h

#define DEFAULT_BUTTON(text, id, x, y, w, h) DEFPUSHBUTTON text, id, x, y, w, h, WS_GROUP
#define BUTTON(text, id, x, y, w, h) PUSHBUTTON text, id, x, y, w, h

// A group of choices ends before the next control that is none.
#define FIRST_CHOICE(text, id, x, y, w, h) \
  CONTROL text, id, "Button", BS_AUTORADIOBUTTON | WS_GROUP | WS_TABSTOP, x, y, w, h
#define CHOICE(text, id, x, y, w, h) CONTROL text, id, "Button", BS_AUTORADIOBUTTON, x, y, w, h
#define CHECK(text, id, x, y, w, h) \
  CONTROL text, id, "Button", BS_AUTOCHECKBOX | WS_GROUP | WS_TABSTOP, x, y, w, h

#define LONG_TEXT(id, x, y, w, h) CONTROL "", id, "Edit", ES_MULTILINE | ES_READONLY | WS_GROUP, x, y, w, h
#define FIELD(id, x, y, w, h) EDITTEXT id, x, y, w, h, ES_AUTOHSCROLL | WS_GROUP
#define NUMBER_FIELD(id, x, y, w, h) EDITTEXT id, x, y, w, h, ES_NUMBER | WS_GROUP
#define ARROWS(id, x, y, w, h)                                                                             \
  CONTROL "", id, "msctls_updown32", UDS_AUTOBUDDY | UDS_SETBUDDYINT | UDS_ARROWKEYS | UDS_NOTHOUSANDS, x, \
      y, w, h

// For a field with fractions: its dialog carries the number over.
#define FREE_ARROWS(id, x, y, w, h) CONTROL "", id, "msctls_updown32", UDS_ARROWKEYS, x, y, w, h

// The height is that of the open list.
#define DROP_LIST(id, x, y, w, h) COMBOBOX id, x, y, w, h, CBS_DROPDOWNLIST | WS_VSCROLL | WS_GROUP
#define LIST(id, x, y, w, h) LISTBOX id, x, y, w, h, LBS_NOINTEGRALHEIGHT | WS_VSCROLL | WS_TABSTOP | WS_GROUP
#define ICON_LIST(id, x, y, w, h)                                                                        \
  CONTROL "", id, "SysListView32",                                                                       \
      LVS_SMALLICON | LVS_SINGLESEL | LVS_SHOWSELALWAYS | LVS_SHAREIMAGELISTS | WS_BORDER | WS_TABSTOP | \
          WS_GROUP,                                                                                      \
      x, y, w, h
#define SLIDER(id, x, y, w, h) \
  CONTROL "", id, "msctls_trackbar32", TBS_AUTOTICKS | WS_TABSTOP | WS_GROUP, x, y, w, h
#define PLAIN_SLIDER(direction, id, x, y, w, h) \
  CONTROL "", id, "msctls_trackbar32", direction | TBS_NOTICKS | WS_TABSTOP | WS_GROUP, x, y, w, h
