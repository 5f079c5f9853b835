/*
 * Reads a dialog template from memory into a plan in pixels. A template is one run of records and
 * texts of varying length, so DialogPlan::read has to take them in their fixed order: header,
 * menu, class, title, font, then the controls. The reader knows only its position, and whatever is
 * left unread would shift all that follows. DialogPlan::load finds the template among a module's
 * resources and passes it to read.
 */
#include "platform/gui/dialogs/Plan.h"

#include <cstring>

#include "platform/text/CodePage.h"

namespace platform {
namespace {

/// Steps through a template, whose parts lie behind each other without a table.
class TemplateReader {
public:
  explicit TemplateReader(const void* start) : at_(static_cast<const char*>(start)) {}

  template <class Record>
  Record record() {
    Record record;
    // Copied because a record may lie at an address that does not suit its type.
    memcpy(&record, at_, sizeof record);
    at_ += sizeof record;
    return record;
  }
  std::string text() {
    std::u16string wide;
    while (auto letter = record<char16_t>()) wide += letter;
    return fromUtf16(wide);
  }
  /// A text, or "#" and the number that stands in its place.
  std::string textOrNumber() {
    // Looks without moving on, since any other word is already the first letter of the text, or
    // its end.
    if (peek() != kNumberFollows) return text();
    record<WORD>();
    return "#" + std::to_string(record<WORD>());
  }
  void align() {
    // Rounds the address up to a multiple of four: one ending in 6 goes to 8, one ending in 8
    // stays. It is the address that counts, not the distance from the start, so the template
    // itself must begin at such a multiple.
    at_ = reinterpret_cast<const char*>((reinterpret_cast<uintptr_t>(at_) + 3) & ~uintptr_t{3});
  }
  void skip(size_t bytes) { at_ += bytes; }

private:
  static constexpr WORD kNumberFollows = 0xFFFF;
  WORD peek() const {
    WORD next;
    memcpy(&next, at_, sizeof next);
    return next;
  }

  const char* at_;
};

std::string controlClass(const std::string& name) {
  static constexpr const char* kByNumber[] = {"Button", "Edit", "Static", "ListBox", "ScrollBar", "ComboBox"};
  if (!name.starts_with('#')) return name;
  // A number below DLGCLASS_BUTTON wraps round to a huge one, so the single comparison below
  // catches both ends, and the name stays as it was.
  size_t number = std::stoul(name.substr(1)) - DLGCLASS_BUTTON;
  return number < std::size(kByNumber) ? kByNumber[number] : name;
}

ControlPlan readControl(TemplateReader& reader) {
  reader.align();
  auto item = reader.record<DLGITEMTEMPLATE>();
  ControlPlan control;
  control.style = item.style | WS_CHILD;
  control.extendedStyle = item.dwExtendedStyle;
  control.place = {acrossUnits(item.x), downUnits(item.y)};
  control.size = {acrossUnits(item.cx), downUnits(item.cy)};
  // 0xFFFF stands for -1, the number of controls without one. Others stay positive: 40000 does not
  // become -25536.
  control.id = static_cast<SHORT>(item.id) == -1 ? -1 : item.id;
  control.className = controlClass(reader.textOrNumber());
  control.title = reader.textOrNumber();
  reader.skip(reader.record<WORD>());  // data for WM_CREATE, which no control here wants
  return control;
}

}  // namespace

std::optional<DialogPlan> DialogPlan::read(const DLGTEMPLATE* dialog) {
  constexpr DWORD kExtendedForm = 0xFFFF0001;  // in the place of the style
  // The extended form orders its fields differently, so it cannot be read with these records.
  if (!dialog || dialog->style == kExtendedForm) return std::nullopt;
  TemplateReader reader(dialog);
  auto header = reader.record<DLGTEMPLATE>();
  DialogPlan plan;
  plan.style = header.style;
  plan.extendedStyle = header.dwExtendedStyle;
  plan.place = {acrossUnits(header.x), downUnits(header.y)};
  plan.size = {acrossUnits(header.cx), downUnits(header.cy)};
  // Not used, but it has to be read to reach the class.
  reader.textOrNumber();  // a menu
  // An empty class keeps the plan's default.
  if (auto className = reader.textOrNumber(); !className.empty()) plan.className = className;
  plan.title = reader.text();
  // Size and face are there only with this style; reading them without it would eat into the first
  // control.
  if (header.style & DS_SETFONT) {
    plan.points = reader.record<WORD>();
    plan.face = reader.text();
  }
  for (int i = 0; i < header.cdit; ++i) plan.controls.push_back(readControl(reader));
  return plan;
}

std::optional<DialogPlan> DialogPlan::load(HINSTANCE module, LPCSTR name) {
  HRSRC found = FindResourceA(module, name, RT_DIALOG);
  return found ? read(static_cast<const DLGTEMPLATE*>(LockResource(LoadResource(module, found))))
               : std::nullopt;
}

}  // namespace platform
