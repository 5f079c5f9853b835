#pragma once
// The controls that every program has: texts, buttons, fields, lists. Their window classes are "Static", "Button",
// "Edit", "ListBox" and "ComboBox". Styles count as they are now, not as they were when the control was made.

#include "../windef.h"

// What a control asks its parent before it paints: wParam the HDC, lParam the control. The answer is the brush for the
// whole control; a null brush leaves what the parent has painted there. Disabled and read-only fields ask as texts.
constexpr UINT WM_CTLCOLORMSGBOX = 0x132;
constexpr UINT WM_CTLCOLOREDIT = 0x133;
constexpr UINT WM_CTLCOLORLISTBOX = 0x134;
constexpr UINT WM_CTLCOLORBTN = 0x135;
constexpr UINT WM_CTLCOLORDLG = 0x136;
constexpr UINT WM_CTLCOLORSCROLLBAR = 0x137;
constexpr UINT WM_CTLCOLORSTATIC = 0x138;

// What an owner-drawn control wants its parent to do: one action at a time.
constexpr UINT WM_DRAWITEM = 0x2B;
constexpr UINT ODT_BUTTON = 4;
constexpr UINT ODA_DRAWENTIRE = 1;
constexpr UINT ODA_SELECT = 2;
constexpr UINT ODA_FOCUS = 4;
constexpr UINT ODS_SELECTED = 1;
constexpr UINT ODS_DISABLED = 4;
constexpr UINT ODS_FOCUS = 0x10;

struct DRAWITEMSTRUCT {
  UINT CtlType;
  UINT CtlID;
  UINT itemID;
  UINT itemAction;
  UINT itemState;
  HWND hwndItem;
  HDC hDC;
  RECT rcItem;
  ULONG_PTR itemData;
};
using LPDRAWITEMSTRUCT = DRAWITEMSTRUCT*;

// Texts and pictures. Without SS_NOTIFY the mouse goes through them to what lies below.
constexpr DWORD SS_LEFT = 0;
constexpr DWORD SS_CENTER = 1;
constexpr DWORD SS_RIGHT = 2;
constexpr DWORD SS_ICON = 3;
constexpr DWORD SS_BLACKRECT = 4;
constexpr DWORD SS_GRAYRECT = 5;
constexpr DWORD SS_WHITERECT = 6;
constexpr DWORD SS_BLACKFRAME = 7;
constexpr DWORD SS_GRAYFRAME = 8;
constexpr DWORD SS_WHITEFRAME = 9;
constexpr DWORD SS_SIMPLE = 0xB;
constexpr DWORD SS_LEFTNOWORDWRAP = 0xC;
constexpr DWORD SS_OWNERDRAW = 0xD;
constexpr DWORD SS_BITMAP = 0xE;
constexpr DWORD SS_ETCHEDHORZ = 0x10;
constexpr DWORD SS_ETCHEDVERT = 0x11;
constexpr DWORD SS_ETCHEDFRAME = 0x12;
constexpr DWORD SS_TYPEMASK = 0x1F;
constexpr DWORD SS_NOPREFIX = 0x80;
constexpr DWORD SS_NOTIFY = 0x100;
constexpr DWORD SS_CENTERIMAGE = 0x200;
constexpr DWORD SS_REALSIZEIMAGE = 0x800;
constexpr DWORD SS_SUNKEN = 0x1000;

constexpr UINT STM_SETICON = 0x170;
constexpr UINT STM_GETICON = 0x171;
constexpr UINT STM_SETIMAGE = 0x172;
constexpr UINT STM_GETIMAGE = 0x173;
constexpr WORD STN_CLICKED = 0;
constexpr WORD STN_DBLCLK = 1;

// Buttons of all kinds.
constexpr DWORD BS_PUSHBUTTON = 0;
constexpr DWORD BS_DEFPUSHBUTTON = 1;
constexpr DWORD BS_CHECKBOX = 2;
constexpr DWORD BS_AUTOCHECKBOX = 3;
constexpr DWORD BS_RADIOBUTTON = 4;
constexpr DWORD BS_3STATE = 5;
constexpr DWORD BS_AUTO3STATE = 6;
constexpr DWORD BS_GROUPBOX = 7;
constexpr DWORD BS_USERBUTTON = 8;
constexpr DWORD BS_AUTORADIOBUTTON = 9;
constexpr DWORD BS_OWNERDRAW = 0xB;
constexpr DWORD BS_TYPEMASK = 0xF;
constexpr DWORD BS_TEXT = 0;
constexpr DWORD BS_LEFTTEXT = 0x20;
constexpr DWORD BS_RIGHTBUTTON = 0x20;
constexpr DWORD BS_ICON = 0x40;
constexpr DWORD BS_BITMAP = 0x80;
constexpr DWORD BS_LEFT = 0x100;
constexpr DWORD BS_RIGHT = 0x200;
constexpr DWORD BS_CENTER = 0x300;
constexpr DWORD BS_TOP = 0x400;
constexpr DWORD BS_BOTTOM = 0x800;
constexpr DWORD BS_VCENTER = 0xC00;
constexpr DWORD BS_PUSHLIKE = 0x1000;
constexpr DWORD BS_MULTILINE = 0x2000;
constexpr DWORD BS_NOTIFY = 0x4000;
constexpr DWORD BS_FLAT = 0x8000;

constexpr UINT BM_GETCHECK = 0xF0;
/// Reports nothing.
constexpr UINT BM_SETCHECK = 0xF1;
constexpr UINT BM_GETSTATE = 0xF2;
constexpr UINT BM_SETSTATE = 0xF3;
constexpr UINT BM_SETSTYLE = 0xF4;
/// As if clicked, also while the dialog is hidden.
constexpr UINT BM_CLICK = 0xF5;
constexpr UINT BM_GETIMAGE = 0xF6;
constexpr UINT BM_SETIMAGE = 0xF7;
constexpr WPARAM BST_UNCHECKED = 0;
constexpr WPARAM BST_CHECKED = 1;
constexpr WPARAM BST_INDETERMINATE = 2;
constexpr WPARAM BST_PUSHED = 4;
constexpr WPARAM BST_FOCUS = 8;
constexpr WORD BN_CLICKED = 0;
constexpr WORD BN_DOUBLECLICKED = 5;
constexpr WORD BN_SETFOCUS = 6;
constexpr WORD BN_KILLFOCUS = 7;

// Fields.
constexpr DWORD ES_LEFT = 0;
constexpr DWORD ES_CENTER = 1;
constexpr DWORD ES_RIGHT = 2;
constexpr DWORD ES_MULTILINE = 4;
constexpr DWORD ES_UPPERCASE = 8;
constexpr DWORD ES_LOWERCASE = 0x10;
constexpr DWORD ES_PASSWORD = 0x20;
constexpr DWORD ES_AUTOVSCROLL = 0x40;
constexpr DWORD ES_AUTOHSCROLL = 0x80;
constexpr DWORD ES_NOHIDESEL = 0x100;
constexpr DWORD ES_READONLY = 0x800;
constexpr DWORD ES_WANTRETURN = 0x1000;
constexpr DWORD ES_NUMBER = 0x2000;

constexpr UINT EM_GETSEL = 0xB0;
constexpr UINT EM_SETSEL = 0xB1;
constexpr UINT EM_GETRECT = 0xB2;
constexpr UINT EM_SETRECT = 0xB3;
constexpr UINT EM_LINESCROLL = 0xB6;
constexpr UINT EM_SCROLLCARET = 0xB7;
constexpr UINT EM_GETMODIFY = 0xB8;
constexpr UINT EM_SETMODIFY = 0xB9;
constexpr UINT EM_GETLINECOUNT = 0xBA;
constexpr UINT EM_LINEINDEX = 0xBB;
constexpr UINT EM_LINELENGTH = 0xC1;
constexpr UINT EM_REPLACESEL = 0xC2;
constexpr UINT EM_GETLINE = 0xC4;
/// Holds for what people type, not for what programs set. 0: no limit.
constexpr UINT EM_LIMITTEXT = 0xC5;
constexpr UINT EM_SETLIMITTEXT = EM_LIMITTEXT;
constexpr UINT EM_CANUNDO = 0xC6;
/// One step, which it undoes, too.
constexpr UINT EM_UNDO = 0xC7;
constexpr UINT EM_LINEFROMCHAR = 0xC9;
constexpr UINT EM_SETPASSWORDCHAR = 0xCC;
constexpr UINT EM_EMPTYUNDOBUFFER = 0xCD;
constexpr UINT EM_GETFIRSTVISIBLELINE = 0xCE;
constexpr UINT EM_SETREADONLY = 0xCF;
constexpr UINT EM_GETPASSWORDCHAR = 0xD2;
constexpr UINT EM_GETLIMITTEXT = 0xD5;
constexpr UINT WM_CUT = 0x300;
constexpr UINT WM_COPY = 0x301;
constexpr UINT WM_PASTE = 0x302;
constexpr UINT WM_CLEAR = 0x303;
constexpr UINT WM_UNDO = 0x304;
constexpr WORD EN_SETFOCUS = 0x100;
constexpr WORD EN_KILLFOCUS = 0x200;
/// Of one line also for texts that programs set.
constexpr WORD EN_CHANGE = 0x300;
constexpr WORD EN_UPDATE = 0x400;
constexpr WORD EN_MAXTEXT = 0x501;

// List boxes.
constexpr DWORD LBS_NOTIFY = 1;
constexpr DWORD LBS_SORT = 2;
constexpr DWORD LBS_NOREDRAW = 4;
constexpr DWORD LBS_HASSTRINGS = 0x40;
constexpr DWORD LBS_NOINTEGRALHEIGHT = 0x100;
constexpr DWORD LBS_WANTKEYBOARDINPUT = 0x400;
constexpr DWORD LBS_DISABLENOSCROLL = 0x1000;
constexpr DWORD LBS_STANDARD = 0xA00003;

constexpr LRESULT LB_OKAY = 0;
constexpr LRESULT LB_ERR = -1;
constexpr LRESULT LB_ERRSPACE = -2;
constexpr UINT LB_ADDSTRING = 0x180;
constexpr UINT LB_INSERTSTRING = 0x181;
constexpr UINT LB_DELETESTRING = 0x182;
constexpr UINT LB_RESETCONTENT = 0x184;
constexpr UINT LB_SETCURSEL = 0x186;
constexpr UINT LB_GETSEL = 0x187;
constexpr UINT LB_GETCURSEL = 0x188;
constexpr UINT LB_GETTEXT = 0x189;
constexpr UINT LB_GETTEXTLEN = 0x18A;
constexpr UINT LB_GETCOUNT = 0x18B;
constexpr UINT LB_SELECTSTRING = 0x18C;
constexpr UINT LB_GETTOPINDEX = 0x18E;
constexpr UINT LB_FINDSTRING = 0x18F;
constexpr UINT LB_SETTOPINDEX = 0x197;
constexpr UINT LB_GETITEMRECT = 0x198;
constexpr UINT LB_GETITEMDATA = 0x199;
constexpr UINT LB_SETITEMDATA = 0x19A;
constexpr UINT LB_GETITEMHEIGHT = 0x1A1;
constexpr UINT LB_FINDSTRINGEXACT = 0x1A2;
constexpr WORD LBN_ERRSPACE = 0xFFFE;
constexpr WORD LBN_SELCHANGE = 1;
constexpr WORD LBN_DBLCLK = 2;
constexpr WORD LBN_SETFOCUS = 4;
constexpr WORD LBN_KILLFOCUS = 5;

// Combo boxes. Their height is that of the open list, the closed field's included.
constexpr DWORD CBS_SIMPLE = 1;
constexpr DWORD CBS_DROPDOWN = 2;
constexpr DWORD CBS_DROPDOWNLIST = 3;
constexpr DWORD CBS_AUTOHSCROLL = 0x40;
constexpr DWORD CBS_SORT = 0x100;
constexpr DWORD CBS_HASSTRINGS = 0x200;
constexpr DWORD CBS_NOINTEGRALHEIGHT = 0x400;
constexpr DWORD CBS_DISABLENOSCROLL = 0x800;

constexpr LRESULT CB_OKAY = 0;
constexpr LRESULT CB_ERR = -1;
constexpr LRESULT CB_ERRSPACE = -2;
constexpr UINT CB_GETEDITSEL = 0x140;
constexpr UINT CB_LIMITTEXT = 0x141;
constexpr UINT CB_SETEDITSEL = 0x142;
constexpr UINT CB_ADDSTRING = 0x143;
constexpr UINT CB_DELETESTRING = 0x144;
constexpr UINT CB_GETCOUNT = 0x146;
constexpr UINT CB_GETCURSEL = 0x147;
constexpr UINT CB_GETLBTEXT = 0x148;
constexpr UINT CB_GETLBTEXTLEN = 0x149;
constexpr UINT CB_INSERTSTRING = 0x14A;
constexpr UINT CB_RESETCONTENT = 0x14B;
constexpr UINT CB_FINDSTRING = 0x14C;
constexpr UINT CB_SELECTSTRING = 0x14D;
constexpr UINT CB_SETCURSEL = 0x14E;
constexpr UINT CB_SHOWDROPDOWN = 0x14F;
constexpr UINT CB_GETITEMDATA = 0x150;
constexpr UINT CB_SETITEMDATA = 0x151;
constexpr UINT CB_GETDROPPEDCONTROLRECT = 0x152;
constexpr UINT CB_SETITEMHEIGHT = 0x153;
/// -1 asks for the closed field.
constexpr UINT CB_GETITEMHEIGHT = 0x154;
constexpr UINT CB_GETDROPPEDSTATE = 0x157;
constexpr UINT CB_FINDSTRINGEXACT = 0x158;
constexpr WORD CBN_ERRSPACE = 0xFFFF;
/// In this one and in CBN_SELENDOK, which comes before it, the new choice can be read.
constexpr WORD CBN_SELCHANGE = 1;
constexpr WORD CBN_DBLCLK = 2;
constexpr WORD CBN_SETFOCUS = 3;
constexpr WORD CBN_KILLFOCUS = 4;
constexpr WORD CBN_EDITCHANGE = 5;
constexpr WORD CBN_EDITUPDATE = 6;
constexpr WORD CBN_DROPDOWN = 7;
constexpr WORD CBN_CLOSEUP = 8;
constexpr WORD CBN_SELENDOK = 9;
constexpr WORD CBN_SELENDCANCEL = 10;
