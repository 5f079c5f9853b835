/*
 * Names the messages and records for a tree whose items are known by handle, not by number.
 * TVM_INSERTITEMA takes a TVINSERTSTRUCTA and answers with the new item's handle, which then
 * serves as hParent for its children. A program walks the tree by TVM_GETNEXTITEM with a TVGN_
 * code, and hears of selecting and expanding by one TVN_ code before and one after.
 */
#pragma once
#include "common.h"
#include "imagelist.h"

#define WC_TREEVIEWA "SysTreeView32"

struct TREEITEM__;
using HTREEITEM = TREEITEM__*;

constexpr DWORD TVS_HASBUTTONS = 1;
constexpr DWORD TVS_SHOWSELALWAYS = 0x20;

/* No real items: TVI_ROOT goes in hParent, the other three in hInsertAfter. LONG_PTR extends the
   sign, so they keep their negative value where pointers have 64 bits. */
#define TVI_ROOT (reinterpret_cast<HTREEITEM>(static_cast<LONG_PTR>(-0x10000)))
#define TVI_FIRST (reinterpret_cast<HTREEITEM>(static_cast<LONG_PTR>(-0xFFFF)))
#define TVI_LAST (reinterpret_cast<HTREEITEM>(static_cast<LONG_PTR>(-0xFFFE)))
#define TVI_SORT (reinterpret_cast<HTREEITEM>(static_cast<LONG_PTR>(-0xFFFD)))

constexpr UINT TVIF_TEXT = 1;
constexpr UINT TVIF_IMAGE = 2;
constexpr UINT TVIF_PARAM = 4;
constexpr UINT TVIF_HANDLE = 0x10;
constexpr UINT TVIF_SELECTEDIMAGE = 0x20;
constexpr UINT TVIF_CHILDREN = 0x40;

struct TVITEMA {
  UINT mask;
  HTREEITEM hItem;
  UINT state;
  UINT stateMask;
  LPSTR pszText;
  int cchTextMax;
  int iImage;
  /* Shown instead of iImage while the item is selected; give both the same number if the picture
     is not to change. */
  int iSelectedImage;
  int cChildren;
  LPARAM lParam;
};
using LPTVITEMA = TVITEMA*;
struct TVINSERTSTRUCTA {
  HTREEITEM hParent;
  HTREEITEM hInsertAfter;
  TVITEMA item;
};
using LPTVINSERTSTRUCTA = TVINSERTSTRUCTA*;

constexpr UINT TVM_INSERTITEMA = 0x1100;
constexpr UINT TVM_DELETEITEM = 0x1101;
constexpr UINT TVM_EXPAND = 0x1102;
/* The item's handle goes into the first bytes of the RECT, which the answer then overwrites. */
constexpr UINT TVM_GETITEMRECT = 0x1104;
constexpr UINT TVM_GETCOUNT = 0x1105;
constexpr UINT TVM_GETIMAGELIST = 0x1108;
constexpr UINT TVM_SETIMAGELIST = 0x1109;
constexpr UINT TVM_GETNEXTITEM = 0x110A;
constexpr UINT TVM_SELECTITEM = 0x110B;
constexpr UINT TVM_GETITEMA = 0x110C;
constexpr UINT TVM_SETITEMA = 0x110D;
constexpr UINT TVM_HITTEST = 0x1111;
constexpr UINT TVM_ENSUREVISIBLE = 0x1114;
constexpr WPARAM TVE_COLLAPSE = 1;
constexpr WPARAM TVE_EXPAND = 2;
constexpr WPARAM TVE_TOGGLE = 3;
constexpr WPARAM TVGN_ROOT = 0;
constexpr WPARAM TVGN_NEXT = 1;
constexpr WPARAM TVGN_PREVIOUS = 2;
constexpr WPARAM TVGN_PARENT = 3;
constexpr WPARAM TVGN_CHILD = 4;
constexpr WPARAM TVGN_CARET = 9;

constexpr UINT TVHT_NOWHERE = 1;
constexpr UINT TVHT_ONITEMLABEL = 4;
constexpr UINT TVHT_ONITEMBUTTON = 0x10;
struct TVHITTESTINFO {
  POINT pt;
  UINT flags;
  HTREEITEM hItem;
};
using LPTVHITTESTINFO = TVHITTESTINFO*;

constexpr UINT TVN_SELCHANGINGA = static_cast<UINT>(-401);
constexpr UINT TVN_SELCHANGEDA = static_cast<UINT>(-402);
constexpr UINT TVN_ITEMEXPANDINGA = static_cast<UINT>(-405);
constexpr UINT TVN_ITEMEXPANDEDA = static_cast<UINT>(-406);
/* A change of selection concerns both itemOld and itemNew; expanding concerns itemNew, with a TVE_
   code in action. */
struct NMTREEVIEWA {
  NMHDR hdr;
  UINT action;
  TVITEMA itemOld;
  TVITEMA itemNew;
  POINT ptDrag;
};
using LPNMTREEVIEWA = NMTREEVIEWA*;
