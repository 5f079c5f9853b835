#pragma once
// The look of all windows: one function for each thing that people see, and the one table of colours and sizes. Frames,
// controls, menus and message boxes call it; no other file names a colour or puts a line beside another to make an
// edge.
//
// It knows nothing of windows: it draws on any device context with the documented calls, in the context's own
// coordinates, and leaves it as it was. What has a text takes the font that is selected; frames, captions and menus
// bring theirs. `States` say how a thing looks, not what it is: whoever calls knows why it is grey.

#include <string_view>

#include "platform/include/wingdi.h"
#include "platform/include/winuser.h"

// Outside the layer only its tests and the gallery paint by themselves.
#pragma GCC visibility push(default)
namespace platform::look {

using States = unsigned;
constexpr States kPlain = 0;
constexpr States kPressed = 1;
constexpr States kDisabled = 2;
constexpr States kDefault = 4;  // the button that Enter presses
constexpr States kFocused = 8;
constexpr States kChecked = 0x10;
constexpr States kMixed = 0x20;  // neither checked nor unchecked
constexpr States kSelected = 0x40;
constexpr States kFaded = 0x80;  // what is selected in a list without the keyboard

// Colours and sizes (Metrics.cpp); GetSysColor, GetSysColorBrush and GetSystemMetrics answer from the same table.

/// Of a COLOR_ number. The brush is everybody's: deleting it does nothing.
HBRUSH brush(int colour);
/// "MS Shell Dlg" 8: what dialogs and controls use when nobody says otherwise. Kept like the brushes.
HFONT font(bool isBold = false);
/// What a control is painted with when its parent does not say otherwise: sets the text's colours and answers the
/// brush, by the parent's message WM_CTLCOLOR...
HBRUSH paper(HDC dc, UINT message);

constexpr int kRow = 13;  // of lists and combo boxes
constexpr int kMenuRow = 17;
constexpr int kMenuSeparator = 9;
constexpr int kCheckBox = 13;   // also a radio button
constexpr int kCheckText = 16;  // where the text beside it begins

// Edges. All are rings of one pixel: the top and left line in the first colour, the others and both corners between
// them in the second.

void ring(HDC dc, const RECT& area, int topLeft, int bottomRight);
/// A field, list or check box: lies two pixels deep. The inside is not painted.
void sunkenEdge(HDC dc, const RECT& area);
/// A push button, header or page of a sheet: stands two pixels high.
void raisedEdge(HDC dc, const RECT& area);
/// A progress bar or status field: lies one pixel deep.
void thinEdge(HDC dc, const RECT& area);
/// A line across: grey, and white below it.
void groove(HDC dc, int left, int right, int y);
/// For DrawEdge, with its flags BDR_ and BF_; makes the area what is left inside when BF_ADJUST says so.
void edge(HDC dc, RECT& area, UINT edge, UINT flags);
/// For DrawFrameControl, with its DFC_ and DFCS_.
bool frameControl(HDC dc, const RECT& area, UINT type, UINT state);

// Windows (Frame.cpp)

/// On each side of a window with these styles; a caption comes below the upper one.
int frameWidth(DWORD style, DWORD extendedStyle);
void windowFrame(HDC dc, const RECT& window, DWORD style, DWORD extendedStyle);

enum class CaptionBox { kNone, kClose, kMaximise, kMinimise, kHelp };
struct Caption {
  std::string_view title;
  DWORD style, extendedStyle;  // they say which boxes there are
  bool isActive;
  bool canClose = true;
  HICON icon = nullptr;
  CaptionBox pressed = CaptionBox::kNone;
};
/// The area is SM_CYCAPTION high and lies inside the frame.
void caption(HDC dc, const RECT& area, const Caption& caption);
/// Empty when a window with these styles has no such box.
RECT captionBox(const RECT& area, CaptionBox box, DWORD style, DWORD extendedStyle);
/// One of the boxes alone, by its DFCS_CAPTION number.
void captionButton(HDC dc, const RECT& area, UINT kind, States states);

// Texts and marks (Marks.cpp)

/// DrawText with the format, in the colour that is selected, or engraved when disabled. Paints no background.
void text(HDC dc, const RECT& area, std::string_view text, UINT format, States states = kPlain);
/// Letters that are selected in a field, with their ground.
void markedText(HDC dc, const RECT& area, std::string_view text);
void caret(HDC dc, int x, int top, int height);
SIZE textSize(HDC dc, std::string_view text, UINT format = DT_SINGLELINE);
/// The dotted frame of what has the keyboard. Drawn twice it is gone.
void focus(HDC dc, const RECT& area);
enum class Way { kUp, kDown, kLeft, kRight };
/// In the middle of the area.
void arrow(HDC dc, const RECT& area, Way way, States states = kPlain);

/// The sign of a message box, MB_ICONERROR and so on: 32 x 32.
void messageIcon(HDC dc, POINT at, UINT kind);

// Parts of controls (Parts.cpp; Values.cpp has progress bars and sliders, Menus.cpp menus)

/// Without a text: face, edges and the black frame of the default one.
void button(HDC dc, const RECT& area, States states);
/// With its text and focus.
void pushButton(HDC dc, const RECT& area, std::string_view text, States states);
void checkBox(HDC dc, POINT at, States states);
void radioButton(HDC dc, POINT at, States states);
/// The text stands on the paper that is under it.
void groupBox(HDC dc, const RECT& area, std::string_view text, States states);
/// The rectangles, frames and lines of static controls, by their style SS_BLACKRECT and so on. False for the others.
bool shape(HDC dc, const RECT& area, DWORD style);
/// The small button with an arrow: of scroll bars and combo boxes.
void arrowButton(HDC dc, const RECT& area, Way way, States states);
/// The same of an up-down, which has a push button's edges.
void spinButton(HDC dc, const RECT& area, Way way, States states);
/// The part of a scroll bar along which its thumb moves; pressed when one pages with it.
void scrollShaft(HDC dc, const RECT& area, States states = kPlain);
void scrollThumb(HDC dc, const RECT& area);

/// A row of a list or a cell of one: paper and text, both in the colours of the selection when selected. The format may
/// align it to the right or in the middle.
void row(HDC dc, const RECT& area, std::string_view text, States states, UINT format = DT_LEFT);
/// A closed combo box on its paper: edge, the chosen text, button (pressed while the list is open).
void comboBox(HDC dc, const RECT& area, std::string_view text, States states);
/// What the edge and the button leave of it.
RECT comboField(const RECT& area);
void headerCell(HDC dc, const RECT& area, std::string_view text, States states);
void progressBar(HDC dc, const RECT& area, int filledWidth);
/// The tab's own edge; a selected one is two pixels larger on three sides and open to the page below it.
void tab(HDC dc, const RECT& area, std::string_view text, States states);
void sliderChannel(HDC dc, const RECT& area);
void sliderTick(HDC dc, POINT at, bool isUpright);
/// Points at the ticks, below it or, upright, to its right. One without ticks is a plain button.
void sliderThumb(HDC dc, const RECT& area, bool isUpright, States states);
/// The small plus or minus of a tree.
void openBox(HDC dc, POINT at, bool isOpen);
void toolTip(HDC dc, const RECT& area, std::string_view text, bool wraps = false);

void menuFrame(HDC dc, const RECT& area);
void menuItem(HDC dc, const RECT& area, std::string_view text, States states);
void menuSeparator(HDC dc, const RECT& area);
/// The mark beside an item, by its DFCS_MENU number.
void menuMark(HDC dc, const RECT& area, UINT kind, States states);

}  // namespace platform::look
#pragma GCC visibility pop
