// What people print, one after the other, with what they find in the printing preferences.

#include <winuser.h>

#include "tests/driver/DriverStory.h"
#include "ui/prefs/resources/resource.h"

namespace kiv {
namespace {

using platform::Desk;
using platform::DeskWindow;

struct Person {
  const char* name;
  void (*chooseTask)(Desk& desk, DeskWindow& preferences, int item, const char* letter);
  void (*choosePhotoSize)(DeskWindow& task);
  void (*goBackToLetters)(DeskWindow& preferences);
  void (*accept)(DeskWindow& window);
};
void PrintTo(const Person& person, std::ostream* out) {
  *out << person.name;
}

constexpr char kPhotoSize[] = "A5 148 x 210 mm", kLetterSize[] = "Letter 8.5 x 11 in";

constexpr int kMostKeys = 100;  // more than any window has controls, or a list rows

void tabTo(DeskWindow& window, int control) {
  for (int keys = 0; keys < kMostKeys && !window.hasFocus(control); ++keys) window.key("Tab");
  EXPECT_TRUE(window.hasFocus(control)) << control;
}

constexpr Person kPeople[] = {
    {"WithTheMouse",
     [](Desk& desk, DeskWindow& preferences, int item, const char*) {
       preferences.click(IDC_TASKS);
       desk.window().click(item);
     },
     [](DeskWindow& task) { task.choose(IDC_PHOTO_SIZE, kPhotoSize); },
     [](DeskWindow& preferences) {
       preferences.click(IDC_DETECT_MEDIA);
       const platform::Area inside = preferences.inside();
       preferences.clickAt(inside.x + 60, inside.y + 180).choose(IDC_SIZES, kLetterSize);
     },
     [](DeskWindow& window) { window.click(IDOK); }},
    {"WithTheKeys",
     [](Desk& desk, DeskWindow& preferences, int, const char* letter) {
       preferences.key("Alt+T");
       desk.window().key(letter);
     },
     [](DeskWindow& task) {
       tabTo(task, IDC_PHOTO_SIZE);
       for (int keys = 0; keys < kMostKeys && task.chosen(IDC_PHOTO_SIZE) != kPhotoSize; ++keys)
         task.key("Down");
       EXPECT_EQ(task.chosen(IDC_PHOTO_SIZE), kPhotoSize);
     },
     [](DeskWindow& preferences) {
       preferences.key("Alt+H");
       tabTo(preferences, IDC_SELECTOR);
       preferences.key("Down");
       tabTo(preferences, IDC_SIZES);
       preferences.key("PageUp");
     },
     [](DeskWindow& window) { window.key("Enter"); }},
};

class People : public DriverStory, public testing::WithParamInterface<Person> {
protected:
  People() {
    installProduct({"windows"});
    plugIn();
  }

  void chooseTask(int item, const char* letter, const std::string& title) {
    choose([&](Desk& desk, DeskWindow& preferences) {
      GetParam().chooseTask(desk, preferences, item, letter);
      DeskWindow task = desk.window(title);
      if (item == IDC_PHOTO_TASK) GetParam().choosePhotoSize(task);
      GetParam().accept(task);
      GetParam().accept(preferences);
    });
  }
  std::string printLetter() {
    choose([&](Desk&, DeskWindow& preferences) {
      GetParam().goBackToLetters(preferences);
      GetParam().accept(preferences);
    });
    return print("drawsAsChosen 1");
  }
  /// Of what drawsAsChosen draws, its square lies upright on the paper, or across it.
  static bool hasSquare(const platform::PrintedPage& page, bool isAcross) {
    constexpr int kX = 200, kY = 1050, kWidth = 4798;
    return page.at(isAcross ? kWidth - kY : kX, isAcross ? kX : kY) == 0;
  }
};

TEST_P(People, PrintABannerAPhotoAndALetter) {
  const std::string letter = printLetter();
  ASSERT_FALSE(letter.empty());
  EXPECT_TRUE(hasSquare(getPage(1, 1), false));

  chooseTask(IDC_BANNER_TASK, "a", "Print a banner");
  EXPECT_TRUE(print("drawsAsChosen 1") != letter);
  EXPECT_TRUE(hasSquare(getPage(1, 2), true));

  chooseTask(IDC_PHOTO_TASK, "p", "Print a photo");
  EXPECT_TRUE(print("drawsAsChosen 1") != letter);
  EXPECT_TRUE(hasSquare(getPage(1, 3), false));

  EXPECT_TRUE(printLetter() == letter) << "as the first one";
}

INSTANTIATE_TEST_SUITE_P(, People, testing::ValuesIn(kPeople),
                         [](const auto& instance) { return instance.param.name; });

}  // namespace
}  // namespace kiv
