/*
 * Opens the file dialogs on a desk and goes through them as a person does, by rows, typed names
 * and keys. The fixture makes a small folder with two files and a question that points to it; each
 * test sets what it needs, starts the dialog, and reads file and question only after the result
 * has come. Message boxes have the title of the dialog, so the same name finds whichever is in
 * front.
 */
#include <gtest/gtest.h>

#include "platform/computer/Desk.h"
#include "platform/include/commdlg.h"

using namespace platform;

namespace {

// The same numbers as in the dialog's own list of controls; the two have to change together.
constexpr int kFolder = 100, kUp = 101, kList = 102, kName = 103, kKind = 104;

void makeFile(const char* path) {
  HANDLE file = CreateFileA(path, GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS, 0, nullptr);
  ASSERT_NE(file, INVALID_HANDLE_VALUE);
  CloseHandle(file);
}

class FileDialog : public testing::Test {
protected:
  FileDialog() {
    CreateDirectoryA("C:\\Lists", nullptr);
    CreateDirectoryA("C:\\Lists\\Old", nullptr);
    makeFile("C:\\Lists\\office.lst");
    makeFile("C:\\Lists\\notes.txt");
    question.lStructSize = sizeof question;
    // The literal's own closing zero follows the last "\0" and so ends the chain of pairs.
    question.lpstrFilter = "Lists (*.lst)\0*.lst\0All files (*.*)\0*.*\0";
    question.lpstrFile = file;
    question.nMaxFile = sizeof file;
    question.lpstrInitialDir = "C:\\Lists";
    question.lpstrTitle = "Choose";
    question.lpstrDefExt = ".lst";
  }
  using Rows = std::vector<std::string>;
  char file[MAX_PATH] = "";
  OPENFILENAMEA question = {};
  // Declared last and so destroyed first: a dialog left open by a failed test is closed while file
  // and question still exist.
  Desk desk;
};

TEST_F(FileDialog, LeadsThroughFoldersToAFile) {
  question.Flags = OFN_FILEMUSTEXIST;
  auto result = desk.run([&] { return GetOpenFileNameA(&question); });
  auto dialog = desk.window("Choose");
  // Folders come first and are shown whatever the kind; notes.txt appears only once all files are
  // asked for.
  EXPECT_EQ(dialog.rows(kList), (Rows{"Old\\", "office.lst"}));
  dialog.choose(kKind, "All files (*.*)");
  EXPECT_EQ(dialog.rows(kList), (Rows{"Old\\", "notes.txt", "office.lst"}));
  // Enter goes to the chosen row because the list has the focus.
  dialog.choose(kList, "Old\\").key("Enter");
  EXPECT_EQ(dialog.rows(kList), Rows{});
  EXPECT_EQ(dialog.rows(kFolder), (Rows{"C:\\", "C:\\Lists", "C:\\Lists\\Old"}));
  dialog.click(kUp).type(kName, "missing").key("Enter");
  // The name was typed without an extension, and the default one is added before the file is
  // looked for.
  EXPECT_EQ(desk.window("Choose").message(), "There is no such file:\nC:\\Lists\\missing.lst");
  desk.window("Choose").key("Enter");
  dialog.choose(kList, "notes.txt").click(IDOK);
  EXPECT_TRUE(result.get());
  EXPECT_STREQ(file, "C:\\Lists\\notes.txt");
  // "C:\Lists\" has 9 letters, so the name starts at 9. The filter index counts from 1, and 2 is
  // the kind chosen above.
  EXPECT_EQ(question.nFileOffset, 9);
  EXPECT_EQ(question.nFilterIndex, 2);
}

TEST_F(FileDialog, AsksBeforeAFileIsReplaced) {
  question.Flags = OFN_OVERWRITEPROMPT;
  auto result = desk.run([&] { return GetSaveFileNameA(&question); });
  auto dialog = desk.window("Choose");
  dialog.type(kName, "office").key("Enter");
  // No returns to the dialog, which must still take another name.
  desk.window("Choose").key("Alt+N");
  EXPECT_FALSE(dialog.isGone());
  // Leads up from C:\Lists to C:\, where no such file exists, so no question comes.
  dialog.type(kName, "..\\new").key("Enter");
  EXPECT_TRUE(result.get());
  EXPECT_STREQ(file, "C:\\new.lst");
}

// As people do it who know where they want to go.
TEST_F(FileDialog, TakesTheFolderFirstAndThenTheName) {
  strcpy(file, "C:\\scan.lst");
  auto result = desk.run([&] { return GetSaveFileNameA(&question); });
  auto dialog = desk.window("Choose");
  dialog.choose(kList, "Lists\\").key("Enter");
  EXPECT_EQ(dialog.text(kName), "scan.lst") << "a name that was proposed goes along";
  // OK on a typed folder enters it, empties the field and puts the focus there, so "photo" can be
  // typed without naming a control.
  dialog.type(kName, "C:\\Lists\\Old").click(IDOK).type("photo").key("Enter");
  ASSERT_TRUE(dialog.isGone()) << dialog.text(kName);
  EXPECT_TRUE(result.get());
  EXPECT_STREQ(file, "C:\\Lists\\Old\\photo.lst");
}

TEST_F(FileDialog, RefusesNamesThatNoFileCanHave) {
  auto result = desk.run([&] { return GetSaveFileNameA(&question); });
  auto dialog = desk.window("Choose");
  for (const auto& [name, reason] :
       {std::pair("*.lst", "A name cannot have any of these letters:\n< > : \" | ? *"),
        {"photo/2", "There is no such folder:\nC:\\Lists\\photo\\2.lst"}}) {
    dialog.type(kName, name).key("Enter");
    EXPECT_EQ(desk.window("Choose").message(), reason);
    desk.window("Choose").key("Enter");
  }
  // Old is found although it is typed in small letters, and the answer keeps the spelling that was
  // typed.
  dialog.type(kName, "old/photo").key("Enter");
  EXPECT_TRUE(result.get());
  EXPECT_STREQ(file, "C:\\Lists\\old\\photo.lst");
}

TEST_F(FileDialog, OpensOverItsOwner) {
  auto result = desk.run([&] {
    question.hwndOwner = CreateWindowExA(0, "Static", "Owner", WS_POPUP | WS_VISIBLE, 300, 200, 600, 400,
                                         nullptr, nullptr, nullptr, nullptr);
    const BOOL isChosen = GetOpenFileNameA(&question);
    DestroyWindow(question.hwndOwner);
    return isChosen;
  });
  auto dialog = desk.window("Choose");
  // The owner's centre is at 300 + 600 / 2 = 600 and 200 + 400 / 2 = 400, and the dialog must be
  // centred there.
  EXPECT_EQ(dialog.left() + dialog.area().width / 2, 600);
  EXPECT_EQ(dialog.top() + dialog.area().height / 2, 400);
  dialog.key("Escape");
  EXPECT_FALSE(result.get());
}

}  // namespace
