/*
 * Finds printing settings that do not go together and lets the person decide which one stays. Each
 * conflict is a row: a test, the texts of its question, and a change for each of three answers.
 * The public calls hand rows to settle(), which tests the row, asks through the settings' window,
 * applies the change and refreshes the window. Rows are remembered by address in ignored_, so a
 * row stays quiet only as long as it is the same object.
 */
#include "ui/prefs/conflicts/ConflictRules.h"

#include <algorithm>

#include "driver/settings/Alignment.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/PrinterSettings.h"
#include "ui/prefs/quality/Media.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;
using enum LCDEVMODE::Quality;
using Settings = PrinterSettings;

// ---- what is there --------------------------------------------------------------------------------------------

bool hasMedia(const Settings& settings, LONG type) {
  return settings.paper.GetMediaType() == type;
}
bool hasLayout(const Settings& settings, LONG layout) {
  return settings.layout.GetLayout() == layout;
}
bool hasQuality(const Settings& settings, LONG quality) {
  return settings.job.GetPrintQuality() == quality;
}
bool hasCartridge(const Settings& settings, LONG id) {
  return std::ranges::find(settings.cartridges, id) != std::end(settings.cartridges);
}
// Compares kinds, not ids: getCartridge() maps each id first, so different ids of the photo kind
// count alike.
bool hasPhotoCartridge(const Settings& settings) {
  return std::ranges::find(settings.cartridges, Cartridge::kPhoto, [](LONG id) {
           return getCartridge(static_cast<DWORD>(id));
         }) != std::end(settings.cartridges);
}
// A booklet is left out because it has its own row for transparencies. After "keep both" there,
// the two-sided row would ask about the same paper again.
bool isTwoSided(const Settings& settings) {
  return settings.layout.isTwoSided() && !hasLayout(settings, LCDEVMODE::kBooklet);
}

// ---- what an answer changes -----------------------------------------------------------------------------------

void usePlainPaper(Settings& settings) {
  settings.paper.SetPaperCategory(0);
  settings.paper.SetMediaType(kPlainPaper);
  settings.paper.SetMediaType1(kPlainPaper);
}
void useStandardSize(Settings& settings) {
  settings.paper.SetPaperSize(settings.plainDefaultSize);
}
void useStandardPaper(Settings& settings) {
  usePlainPaper(settings);
  useStandardSize(settings);
}
void useNormalLayout(Settings& settings) {
  settings.layout.SetLayout(LCDEVMODE::kNormalLayout);
}
void useOneSide(Settings& settings, LONG mirror) {
  useNormalLayout(settings);
  settings.layout.SetMirror(mirror);
  settings.layout.SetDuplex(DMDUP_SIMPLEX);
}
/// The better quality, upright on the paper that was chosen.
void useBetterQuality(Settings& settings) {
  settings.paper.SetPaperCategory(0);
  // The chosen type stays and is copied to the second media type, whereas usePlainPaper()
  // overwrites both.
  settings.paper.SetMediaType1(settings.paper.GetMediaType());
  useStandardSize(settings);
  settings.job.SetOrientation(DMORIENT_PORTRAIT);
  settings.job.SetSaveOrientation(DMORIENT_PORTRAIT);
  settings.job.chooseQuality(kBetter);
}
void useDraftOnPlainPaper(Settings& settings) {
  usePlainPaper(settings);
  settings.job.chooseQuality(kDraft);
}
/// No printer cuts an envelope to any size for several pages.
void refuseCustomEnvelope(Settings& settings) {
  // Only a custom size gives way; a listed envelope size stays. Size 256 (DMPAPER_USER) with a
  // poster ends as plain paper in the standard size, and is still a poster.
  if (settings.paper.GetPaperSize() == DMPAPER_USER) useStandardPaper(settings);
}
// Fills the place of a change, since settle() calls the pointer without testing it.
void changeNothing(Settings&) {}

/// How much of the window an answer concerns: the page in front, or only what is painted.
enum Shows { kPage, kPaint };

}  // namespace

// One conflict as constant data. Its functions capture nothing, so they fit into plain pointers
// and the tables can be constexpr. The order of the answers must match the window's answer
// numbers, because settle() turns the number into the index.
struct ConflictRules::Rule {
  bool (*applies)(const Settings& settings);  // null when the caller knows
  ConflictQuestion question;
  struct {
    void (*change)(Settings& settings);
    Shows shows;
  } answers[3];                  // keep the first, keep the second, keep both
  const char* option = nullptr;  // only for products that have it
  struct {
    int first = 0, second = 0;
  } notesWithBest = {};  // where the product has the best quality, too
};

namespace {

using Rule = ConflictRules::Rule;

// The order of the rows matters, as each sees what earlier answers have changed. If someone keeps
// mirror writing instead of envelopes, the paper becomes plain, and the two-sided row for
// transparencies further down no longer applies.
constexpr Rule kRules[] = {
    {[](const Settings& s) { return hasMedia(s, kTransparency) && hasLayout(s, LCDEVMODE::kPoster); },
     {TXT_KEEP_TRANSPARENCIES, TXT_KEEP_POSTER, TXT_BRINGS_NORMAL_LAYOUT, TXT_BRINGS_PLAIN_PAPER},
     {{[](Settings& s) {
         useNormalLayout(s);
         s.layout.SetMirror(0);
         // Paper with borders keeps its size; only a borderless one goes back to the standard
         // size.
         if (!s.paper.isBorderless()) return;
         s.paper.SetPaperCategory(0);
         useStandardSize(s);
       },
       kPage},
      {useStandardPaper, kPaint},
      {changeNothing, kPaint}}},

    {[](const Settings& s) { return hasMedia(s, kTransparency) && hasLayout(s, LCDEVMODE::kBooklet); },
     {TXT_KEEP_TRANSPARENCIES, TXT_KEEP_BOOKLET, TXT_BRINGS_NORMAL_LAYOUT, TXT_BRINGS_PLAIN_PAPER},
     {{[](Settings& s) {
         useNormalLayout(s);
         s.layout.SetDuplex(DMDUP_SIMPLEX);
         // The size comes from the saved one, not from the standard: with Legal saved, a booklet
         // on Letter ends on Legal.
         s.paper.SetPaperSize(s.paper.GetSavePaperSize());
       },
       kPage},
      {usePlainPaper, kPage},
      {changeNothing, kPaint}}},

    {[](const Settings& s) { return s.paper.isEnvelope() && hasLayout(s, LCDEVMODE::kPoster); },
     {TXT_KEEP_ENVELOPES, TXT_KEEP_POSTER, TXT_BRINGS_NORMAL_LAYOUT, TXT_BRINGS_PLAIN_PAPER},
     {{useNormalLayout, kPage}, {useStandardPaper, kPage}, {refuseCustomEnvelope, kPage}}},

    {[](const Settings& s) { return s.paper.isEnvelope() && hasLayout(s, LCDEVMODE::kSeveralPages); },
     {TXT_KEEP_ENVELOPES, TXT_KEEP_SEVERAL_PAGES, TXT_BRINGS_NORMAL_LAYOUT, TXT_BRINGS_PLAIN_PAPER},
     {{useNormalLayout, kPage}, {useStandardPaper, kPage}, {refuseCustomEnvelope, kPage}}},

    {[](const Settings& s) { return s.paper.isEnvelope() && s.layout.GetMirror() == 1; },
     {TXT_KEEP_ENVELOPES, TXT_KEEP_MIRROR, TXT_BRINGS_NORMAL_LAYOUT, TXT_BRINGS_PLAIN_PAPER},
     {{[](Settings& s) {
         useNormalLayout(s);
         s.layout.SetMirror(0);
       },
       kPage},
      {useStandardPaper, kPage},
      {changeNothing, kPaint}}},

    {[](const Settings& s) { return hasMedia(s, kTransparency) && isTwoSided(s); },
     {TXT_KEEP_TRANSPARENCIES, TXT_KEEP_TWO_SIDED, TXT_BRINGS_NORMAL_LAYOUT, TXT_BRINGS_PLAIN_PAPER},
     {{[](Settings& s) { useOneSide(s, 0); }, kPage}, {useStandardPaper, kPage}, {changeNothing, kPage}}},

    {[](const Settings& s) { return hasMedia(s, kIronOnPaper) && isTwoSided(s); },
     {TXT_KEEP_IRON_ON, TXT_KEEP_TWO_SIDED, TXT_BRINGS_MIRROR, TXT_BRINGS_PLAIN_PAPER},
     {{[](Settings& s) { useOneSide(s, 1); }, kPage},
      {[](Settings& s) {
         useStandardPaper(s);
         // Mirror writing goes together with the iron-on paper; left on, plain pages would come
         // out reversed.
         s.layout.SetMirror(0);
       },
       kPage},
      {changeNothing, kPage}}},

    {[](const Settings& s) {
       constexpr LONG kPlainOtherColour = 0x80;  // the others of its family are not meant
       // Draft clashes with a photo cartridge and with 0x80, normal quality only with 0x80. With
       // 0x80 installed, the answer that brings normal quality therefore leaves this row applying.
       return (hasQuality(s, kDraft) && (hasPhotoCartridge(s) || hasCartridge(s, kPlainOtherColour))) ||
              (hasQuality(s, kNormalQuality) && hasCartridge(s, kPlainOtherColour));
     },
     {TXT_LOW_QUALITY, TXT_PHOTO_CARTRIDGE, TXT_BRINGS_NORMAL_QUALITY, TXT_BRINGS_BETTER_QUALITY, true},
     {{[](Settings& s) { s.job.chooseQuality(kNormalQuality); }, kPaint},
      {[](Settings& s) { s.job.chooseQuality(kBetter); }, kPaint},
      {changeNothing, kPaint}},
     "IDO_DRAFT_PHOTO_CONFLICT",
     {TXT_BRINGS_NORMAL_OF_BEST, TXT_BRINGS_BETTER_OF_BEST}},

    {[](const Settings& s) { return isPhotoMedia(s.paper.GetMediaType()) && hasQuality(s, kDraft); },
     {TXT_KEEP_PHOTO_PAPER, TXT_KEEP_DRAFT, TXT_BRINGS_BETTER_QUALITY, TXT_DRAFT_BRINGS_PLAIN_PAPER},
     {{useBetterQuality, kPaint}, {useDraftOnPlainPaper, kPaint}, {changeNothing, kPaint}},
     "IDO_DRAFT_GLOSSY_CONFLICT"},

    {[](const Settings& s) { return hasMedia(s, kIronOnPaper) && hasQuality(s, kDraft); },
     {TXT_KEEP_IRON_ON, TXT_KEEP_DRAFT, TXT_BRINGS_BETTER_QUALITY, TXT_DRAFT_BRINGS_PLAIN_PAPER},
     {{useBetterQuality, kPaint},
      {[](Settings& s) {
         useDraftOnPlainPaper(s);
         s.layout.SetMirror(0);
       },
       kPaint},
      {changeNothing, kPaint}}},
};

/// Iron-on paper is printed in mirror writing.
constexpr Rule kNormalLayoutRule = {
    nullptr,
    {TXT_KEEP_IRON_ON, TXT_BRINGS_NORMAL_LAYOUT, TXT_BRINGS_MIRROR, TXT_BRINGS_PLAIN_PAPER},
    {{[](Settings& s) {
        useNormalLayout(s);
        s.layout.SetMirror(1);
      },
      kPage},
     {[](Settings& s) {
        usePlainPaper(s);
        useNormalLayout(s);
        s.layout.SetMirror(0);
      },
      kPage},
     {changeNothing, kPaint}}};

}  // namespace

void ConflictRules::resolve(Settings& settings) {
  // Taken by reference, because settle() remembers the address and a copy would have a different
  // one.
  for (const Rule& rule : kRules) settle(rule, settings);
}

bool ConflictRules::allowNormalLayout(Settings& settings) {
  const int answer = settle(kNormalLayoutRule, settings);
  // The first two answers have already set layout, mirror and, for the second, the paper, so false
  // tells the caller that the matter is settled. True covers "keep both" as well as 0, when there
  // was no usable answer.
  return answer != SettingsWindow::kKeepFirst && answer != SettingsWindow::kKeepSecond;
}

/// Answers what the person has answered; 0 when nobody was asked. The product is asked last: that takes the longest.
int ConflictRules::settle(const Rule& rule, Settings& settings) {
  // A row without a test counts as applying. The settings are read anew on each call, so the same
  // test serves before and after the change.
  const auto applies = [&] { return !rule.applies || rule.applies(settings); };
  // Without a window nothing is asked and nothing changes.
  if (!settings.window || ignored_.contains(&rule) || !applies() ||
      (rule.option && !preferences().product.CompareSetting(rule.option, 1)))
    return 0;
  const int answer = ask(rule, *settings.window);
  // An answer outside the range, such as -1, changes nothing and does not silence the row, so the
  // next pass asks again. The check also keeps the index below inside the three answers.
  if (answer < SettingsWindow::kKeepFirst || answer > SettingsWindow::kKeepBoth) return 0;

  const auto& [change, shows] = rule.answers[answer - 1];
  // Afterwards the row is tested again, but only if it has a test: one without would count as
  // still applying and be silenced by its first answer, whatever that was.
  change(settings);
  // A cartridge may refuse what the answer brings, too: enough has been asked.
  if (answer == SettingsWindow::kKeepBoth || (rule.applies && applies())) ignored_.insert(&rule);
  // Refreshing comes after the row has been silenced. A refresh may look for conflicts again, and
  // a row whose settings were both kept still applies then and would ask a second time.
  shows == kPage ? settings.window->UpdateTabButton() : settings.window->redraw();
  return answer;
}

int ConflictRules::ask(const Rule& rule, SettingsWindow& window) {
  // A copy, because the table is constant while the notes depend on the product.
  ConflictQuestion question = rule.question;
  const auto [first, second] = rule.notesWithBest;
  // Zero marks a row that has no other notes; the product is not asked for those.
  if (first && !preferences().product.CompareSetting("IDO_SUPPORT_BESTPRINTQUALITY", DWORD{0}))
    question.firstNote = first, question.secondNote = second;
  // The destructor clears the flag on every way out, exceptions included, so isAsking() cannot
  // stay true once the question has closed.
  struct Open {
    explicit Open(bool& isOpen) : isOpen_(isOpen) { isOpen_ = true; }
    ~Open() { isOpen_ = false; }
    bool& isOpen_;
  } open(isAsking_);
  return window.askConflict(question);
}

}  // namespace kiv
