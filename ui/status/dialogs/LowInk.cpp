/*
 * Turns the seven ink levels of a printer into one text number. The levels are gathered into
 * black, colour and photo, and the lowest known one speaks for its group. An ordered table of
 * rules then picks the text.
 */
#include "ui/status/dialogs/LowInk.h"

#include <algorithm>

#include "ui/status/resources/dialogs.h"

namespace kiv {

UINT getLowInkText(const INKINFO& ink, LONG alert, LONG warning) {
  struct Level {
    bool isAlert, isLow;
  };
  auto level = [&](std::initializer_list<LONG> percents) {
    // A group with no known level stays at 100 and so counts as full, and a level above 100, such
    // as 255, cannot raise it.
    LONG least = 100;
    for (LONG percent : percents)
      if (percent >= 0) least = std::min(least, percent);  // of the others nobody knows
    return Level{least <= alert, least <= warning};
  };
  const Level black = level({ink.InkPercent1}),
              colour = level({ink.InkPercent2, ink.InkPercent3, ink.InkPercent4}),
              photo = level({ink.InkPercent5, ink.InkPercent6, ink.InkPercent7});
  // One of them is almost used up, and the other one at least low.
  auto isAlert = [](Level one, Level other) {
    return (one.isAlert && other.isLow) || (one.isLow && other.isAlert) || (one.isAlert && other.isAlert);
  };
  // The first rule that holds wins, so pairs stand before single inks and alerts before warnings.
  // With limits 10 and 25, black at 5 and colour at 20 also fit IDS_LOW_BLACK_AND_COLOUR and
  // IDS_ALERT_BLACK, but the first row answers.
  const struct {
    bool holds;
    UINT text;
  } kRules[] = {{isAlert(black, colour), IDS_ALERT_BLACK_AND_COLOUR},
                {isAlert(photo, colour), IDS_ALERT_PHOTO_AND_COLOUR},
                {black.isLow && colour.isLow, IDS_LOW_BLACK_AND_COLOUR},
                {photo.isLow && colour.isLow, IDS_LOW_PHOTO_AND_COLOUR},
                {black.isAlert, IDS_ALERT_BLACK},
                {photo.isAlert, IDS_ALERT_PHOTO},
                {colour.isAlert, IDS_ALERT_COLOUR},
                {black.isLow, IDS_LOW_BLACK},
                {photo.isLow, IDS_LOW_PHOTO},
                {colour.isLow, IDS_LOW_COLOUR}};
  for (const auto& [holds, text] : kRules)
    if (holds) return text;
  return 0;
}

}  // namespace kiv
