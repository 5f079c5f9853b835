// Texts, lists and files: what needs no window.

#include <afxwin.h>
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

TEST(String, CutsAndChangesWithinItsEnds) {
  CString path = "C:\\WINDOWS\\vr__.log";
  EXPECT_EQ(path.Mid(path.ReverseFind('\\') + 1), "vr__.log");
  // Left and Mid clip a count or start beyond the end, and Find from there answers -1; none of
  // them fails.
  EXPECT_EQ(path.Left(100), path);
  EXPECT_EQ(path.Right(4), ".log");
  EXPECT_TRUE(path.Mid(100, 3).IsEmpty());
  EXPECT_EQ(path.Find("log", 100), -1);

  path.Format("%s: %d", path.GetString(), 12);  // its own text is an argument
  EXPECT_EQ(path, "C:\\WINDOWS\\vr__.log: 12");
  // The result counts the places replaced, here the two backslashes of the path, not the
  // characters added.
  EXPECT_EQ(path.Replace("\\", "\\\\"), 2);
  EXPECT_EQ(CString(" \t both \n").Trim(), "both");

  // strcpy writes past the string's own bookkeeping, so ReleaseBuffer has to measure the text
  // again up to its terminator: 5 characters, though 200 were asked for.
  strcpy(path.GetBuffer(200), "short");
  path.ReleaseBuffer();
  EXPECT_EQ(path.GetLength(), 5);
  EXPECT_EQ(path.CompareNoCase("SHORT"), 0);
}

TEST(List, IsWalkedWhileItChanges) {
  CList<CString, LPCSTR> list;
  for (LPCSTR text : {"a", "b", "c", "d"}) list.AddTail(text);
  for (POSITION next = list.GetHeadPosition(); next;) {
    POSITION current = next;
    // GetNext returns the element at next and moves next on, so the node removed is one the walk
    // has already left.
    if (list.GetNext(next) == "b") list.RemoveAt(current);
  }
  list.InsertBefore(list.Find("c"), "B");
  std::vector<std::string> backwards;
  for (POSITION place = list.GetTailPosition(); place;) backwards.emplace_back(list.GetPrev(place));
  EXPECT_THAT(backwards, ElementsAre("d", "c", "B", "a"));
  EXPECT_EQ(list.Find("b"), nullptr);
}

TEST(File, ThrowsByPointerWhatItCannotDo) {
  CFile file("C:\\notes.txt", CFile::modeCreate | CFile::modeReadWrite);
  file.Write("0123456789", 10);
  EXPECT_EQ(file.GetLength(), 10U);
  // Three before the end of ten bytes is position 7. The read asks for 8 bytes and gets the 3 that
  // are left; the zeroed buffer keeps them terminated.
  file.Seek(-3, CFile::end);
  char rest[8] = "";
  EXPECT_EQ(file.Read(rest, sizeof rest), 3U);
  EXPECT_STREQ(rest, "789");
  file.Close();

  CFileException failure;
  // Given a place for the failure, Open returns FALSE and fills it in, where the constructor below
  // throws. A missing directory is badPath, a missing file in an existing one fileNotFound.
  EXPECT_FALSE(file.Open("C:\\gone\\notes.txt", CFile::modeRead, &failure));
  EXPECT_EQ(failure.m_cause, CFileException::badPath);
  try {
    CFile missing("C:\\gone.txt", CFile::modeRead);
    FAIL();
  } catch (CFileException* exception) {
    EXPECT_EQ(exception->m_cause, CFileException::fileNotFound);
    // The exception was thrown by pointer, so whoever catches it has to dispose of it.
    exception->Delete();
  }
  CFile::Remove("C:\\notes.txt");
}

std::vector<std::string> find(LPCSTR pattern) {
  std::vector<std::string> names;
  CFileFind finder;
  for (BOOL more = finder.FindFile(pattern); more;) {
    // FindNextFile comes before the getters: it makes the found file the current one and tells
    // whether another follows. The last file is therefore still added after more has become FALSE.
    more = finder.FindNextFile();
    if (!finder.IsDots()) names.emplace_back(finder.GetFilePath());
  }
  return names;
}

TEST(FileFind, FindsByPatternInAnyCase) {
  CreateDirectoryA("C:\\found", nullptr);
  for (LPCSTR name : {"C:\\found\\b.INI", "C:\\found\\a.ini", "C:\\found\\plain"})
    CFile(name, CFile::modeCreate | CFile::modeWrite);
  // The directory is spelled as in the pattern and the name as on the disk. The results come
  // sorted, although b.INI was created first.
  EXPECT_THAT(find("C:\\FOUND\\*.ini"), ElementsAre("C:\\FOUND\\a.ini", "C:\\FOUND\\b.INI"));
  EXPECT_THAT(find("C:\\found\\?.i*"), ElementsAre("C:\\found\\a.ini", "C:\\found\\b.INI"));
  // "*.*" also matches "plain", which has no dot.
  EXPECT_EQ(find("C:\\found\\*.*").size(), 3U);
  EXPECT_THAT(find("C:\\found\\PLAIN"), ElementsAre("C:\\found\\plain"));
  EXPECT_THAT(find("C:\\found\\*.txt"), ElementsAre());
  EXPECT_THAT(find("C:\\missing\\*"), ElementsAre());
}

}  // namespace
