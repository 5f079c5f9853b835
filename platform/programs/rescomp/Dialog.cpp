#include <winuser.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <set>

#include "platform/programs/rescomp/Bytes.h"
#include "platform/programs/rescomp/Numbers.h"
#include "platform/programs/rescomp/Statements.h"
#include "platform/text/CodePage.h"

namespace rescomp {
namespace {

constexpr struct Statement {
  std::string_view word;
  WORD controlClass;
  DWORD style;
  bool hasText = true;
} kStatements[] = {
    {"LTEXT", DLGCLASS_STATIC, SS_LEFT | WS_GROUP},
    {"CTEXT", DLGCLASS_STATIC, SS_CENTER | WS_GROUP},
    {"RTEXT", DLGCLASS_STATIC, SS_RIGHT | WS_GROUP},
    {"ICON", DLGCLASS_STATIC, SS_ICON},
    {"PUSHBUTTON", DLGCLASS_BUTTON, BS_PUSHBUTTON | WS_TABSTOP},
    {"DEFPUSHBUTTON", DLGCLASS_BUTTON, BS_DEFPUSHBUTTON | WS_TABSTOP},
    {"CHECKBOX", DLGCLASS_BUTTON, BS_CHECKBOX | WS_TABSTOP},
    {"AUTOCHECKBOX", DLGCLASS_BUTTON, BS_AUTOCHECKBOX | WS_TABSTOP},
    {"RADIOBUTTON", DLGCLASS_BUTTON, BS_RADIOBUTTON | WS_TABSTOP},
    {"AUTORADIOBUTTON", DLGCLASS_BUTTON, BS_AUTORADIOBUTTON | WS_TABSTOP},
    {"GROUPBOX", DLGCLASS_BUTTON, BS_GROUPBOX},
    {"EDITTEXT", DLGCLASS_EDIT, ES_LEFT | WS_BORDER | WS_TABSTOP, false},
    {"COMBOBOX", DLGCLASS_COMBOBOX, WS_TABSTOP, false},
    {"LISTBOX", DLGCLASS_LISTBOX, LBS_NOTIFY | WS_BORDER, false},
    {"SCROLLBAR", DLGCLASS_SCROLLBAR, 0, false},
};

const std::map<std::u16string, WORD> kClasses = {
    {u"button", DLGCLASS_BUTTON},   {u"edit", DLGCLASS_EDIT},           {u"static", DLGCLASS_STATIC},
    {u"listbox", DLGCLASS_LISTBOX}, {u"scrollbar", DLGCLASS_SCROLLBAR}, {u"combobox", DLGCLASS_COMBOBOX},
};

void addNumber(Bytes& bytes, WORD number) {
  bytes.add(WORD{0xFFFF});
  bytes.add(number);
}

class Dialog {
public:
  explicit Dialog(Tokens& tokens) : tokens_(tokens) {}

  std::string take() {
    DLGTEMPLATE head{};
    takePlace(head);
    std::u16string title, windowClass, face;
    WORD size = 0;
    bool hasStyle = false, hasCaption = false;
    while (!tokens_.takes("BEGIN")) {
      if (tokens_.takes("STYLE")) {
        head.style = takeStyle(tokens_, 0), hasStyle = true;
      } else if (tokens_.takes("EXSTYLE")) {
        head.dwExtendedStyle = takeStyle(tokens_, 0);
      } else if (tokens_.takes("CAPTION")) {
        title = tokens_.text(), hasCaption = true;
      } else if (tokens_.takes("CLASS")) {
        windowClass = tokens_.text();
      } else if (tokens_.takes("FONT")) {
        size = static_cast<WORD>(takeNumber(tokens_));
        tokens_.expect(",");
        face = tokens_.text();
      } else {
        tokens_.fail("a dialog knows no \"" + tokens_.next().word + '"');
      }
    }
    if (!hasStyle) head.style = WS_POPUP | WS_BORDER | WS_SYSMENU;
    if (hasCaption) head.style |= WS_CAPTION;
    if (size) head.style |= DS_SETFONT;

    Bytes controls;
    for (; !tokens_.takes("END"); ++head.cdit) addControl(controls);
    Bytes dialog;
    dialog.add(head);
    dialog.add(WORD{0});  // no menu
    dialog.addWide(windowClass);
    dialog.addWide(title);
    if (size) {
      dialog.add(size);
      dialog.addWide(face);
    }
    dialog.align(4);
    return dialog + controls;
  }

private:
  void takeComma() { tokens_.expect(","); }
  uint32_t takeNumberBehindComma() {
    takeComma();
    return takeNumber(tokens_);
  }

  template <class Template>
  void takePlace(Template& window) {
    window.x = static_cast<SHORT>(takeNumber(tokens_));
    window.y = static_cast<SHORT>(takeNumberBehindComma());
    window.cx = static_cast<SHORT>(takeNumberBehindComma());
    window.cy = static_cast<SHORT>(takeNumberBehindComma());
  }

  void addControl(Bytes& controls) {
    const Token word = tokens_.take();
    const bool isAny = platform::foldCase(word.word) == "control";
    auto statement = std::ranges::find_if(kStatements, [&](auto& known) {
      return platform::foldCase(known.word) == platform::foldCase(word.word);
    });
    if (!isAny && statement == std::end(kStatements))
      throw Fault{word.place, "a dialog has no \"" + word.word + '"'};

    Bytes text, controlClass;
    if (isAny || statement->hasText) {
      takeCaption(text);
      takeComma();
    } else {
      text.addWide(u"");
    }
    DLGITEMTEMPLATE item{};
    item.style = WS_CHILD | WS_VISIBLE;
    const std::string place = tokens_.next().place;
    item.id = static_cast<WORD>(takeNumber(tokens_));
    if (item.id != 0xFFFF && !ids_.insert(item.id).second)
      throw Fault{place, "the dialog has a control " + std::to_string(item.id) + " already"};
    takeComma();
    if (isAny) {
      takeClass(controlClass);
      takeComma();
      item.style = takeStyle(tokens_, item.style);
      takeComma();
      takePlace(item);
    } else {
      addNumber(controlClass, statement->controlClass);
      takePlace(item);
      item.style |= statement->style;
      if (tokens_.takes(",")) item.style = takeStyle(tokens_, item.style);
    }
    if (tokens_.takes(",")) item.dwExtendedStyle = takeStyle(tokens_, 0);

    controls.add(item);
    controls += controlClass + text;
    controls.add(WORD{0});  // no data of its own
    controls.align(4);
  }

  // A text, or the number of a picture.
  void takeCaption(Bytes& caption) {
    if (tokens_.next().kind != Token::kText)
      return addNumber(caption, static_cast<WORD>(takeNumber(tokens_)));
    const std::string place = tokens_.next().place;
    std::u16string text = tokens_.text();
    caption.addWide(text);
    for (size_t i = 0; i + 1 < text.size(); ++i) {
      if (text[i] != u'&') continue;
      std::string letter = platform::foldCase(platform::fromUtf16(text.substr(++i, 1)));
      if (letter != "&" && !mnemonics_.insert(letter).second)
        std::fprintf(stderr, "%s: warning: Alt+%s leads to another control, too\n", place.c_str(),
                     letter.c_str());
    }
  }

  // Also by its bare name: STATIC
  void takeClass(Bytes& controlClass) {
    const bool isText = tokens_.next().kind == Token::kText;
    std::u16string name = isText ? tokens_.text() : platform::toUtf16(tokens_.take().word);
    auto known = kClasses.find(platform::toUtf16(platform::foldCase(platform::fromUtf16(name))));
    known == kClasses.end() ? controlClass.addWide(name) : addNumber(controlClass, known->second);
  }

  Tokens& tokens_;
  std::set<WORD> ids_;
  std::set<std::string> mnemonics_;
};

}  // namespace

std::string takeDialog(Tokens& tokens) {
  return Dialog(tokens).take();
}

}  // namespace rescomp
