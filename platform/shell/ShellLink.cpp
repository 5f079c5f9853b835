/*
 * Keeps a shortcut in memory as one COM object and carries it to and from a link file. The setters
 * and getters work on link_ alone; Load and Save move it as a whole through LinkFile, so a change
 * reaches the disk with the next Save. A Load that fails leaves the former content in place.
 * place_ remembers the path of the last Load, or of a Save that asked for it, for a later Save
 * without a path.
 */
#include "platform/shell/ShellLink.h"

#include <algorithm>
#include <cerrno>
#include <fstream>
#include <iterator>

#include "platform/base/LastError.h"
#include "platform/com/Component.h"
#include "platform/files/Links.h"
#include "platform/files/NewFile.h"
#include "platform/files/Paths.h"
#include "platform/include/shlobj.h"
#include "platform/shell/LinkFile.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

struct LinkInterfaces : IShellLinkA, IPersistFile {};

class ShellLink : public Counted<LinkInterfaces> {
public:
  // The two interfaces lie at different addresses within the object, hence the casts. IUnknown
  // gets the IShellLinkA one each time, because COM tells objects apart by comparing that pointer.
  HRESULT QueryInterface(REFIID iid, void** object) override {
    if (!object) return E_POINTER;
    if (iid == IID_IPersistFile)
      *object = static_cast<IPersistFile*>(this);
    else if (iid == IID_IShellLinkA || iid == IID_IUnknown)
      *object = static_cast<IShellLinkA*>(this);
    else
      return none(object);
    AddRef();
    return S_OK;
  }

  // An empty path is still written to the buffer, but answered with S_FALSE instead of S_OK.
  HRESULT GetPath(LPSTR path, int size, void*, DWORD) override {
    HRESULT code = get(link_.path, path, size);
    return code == S_OK && link_.path.empty() ? S_FALSE : code;
  }
  HRESULT GetDescription(LPSTR text, int size) override { return get(link_.description, text, size); }
  HRESULT GetWorkingDirectory(LPSTR path, int size) override { return get(link_.folder, path, size); }
  HRESULT GetArguments(LPSTR text, int size) override { return get(link_.arguments, text, size); }
  HRESULT GetIconLocation(LPSTR path, int size, int* index) override {
    if (!index) return E_POINTER;
    *index = link_.iconIndex;
    return get(link_.icon, path, size);
  }
  HRESULT SetPath(LPCSTR path) override { return set(link_.path, path, MAX_PATH); }
  HRESULT SetDescription(LPCSTR text) override { return set(link_.description, text, kTextSize); }
  HRESULT SetWorkingDirectory(LPCSTR path) override { return set(link_.folder, path, MAX_PATH); }
  HRESULT SetArguments(LPCSTR text) override { return set(link_.arguments, text, kTextSize); }
  HRESULT SetIconLocation(LPCSTR path, int index) override {
    HRESULT code = set(link_.icon, path, MAX_PATH);
    // The index follows only a path that was taken, so the two stay a pair.
    if (code == S_OK) link_.iconIndex = index;
    return code;
  }

  HRESULT Load(LPCWSTR path, DWORD) override {
    if (!path) return E_POINTER;
    std::string place = linuxPath(fromUtf16(path));
    std::ifstream file(holdFile(place).path, std::ios::binary);
    if (!file) return HRESULT_FROM_WIN32(ERROR_FILE_NOT_FOUND);
    // Reading a shorter file sets the stream's fail bit, yet gcount() still tells how much came.
    // What lies beyond 64 KiB is not read.
    std::string bytes(kLargestFile, '\0');
    file.read(bytes.data(), kLargestFile);
    auto link = LinkFile::parse(std::string_view(bytes).substr(0, static_cast<size_t>(file.gcount())));
    if (!link) return E_FAIL;
    link_ = *link;
    place_ = place;
    return S_OK;
  }

  HRESULT Save(LPCWSTR path, BOOL remember) override {
    std::string place = path ? linuxPath(fromUtf16(path)) : place_;
    if (place.empty()) return HRESULT_FROM_WIN32(ERROR_INVALID_NAME);
    constexpr mode_t kOthersRead = 0644;
    HeldPlace name = holdName(place);
    // The file itself may be missing, so ENOENT is told as a missing path.
    if (!name.file) return HRESULT_FROM_WIN32(errno == ENOENT ? ERROR_PATH_NOT_FOUND : codeOfErrno(errno));
    if (DWORD code = replaceFile(name.path, kOthersRead, link_.bytes())) return HRESULT_FROM_WIN32(code);
    if (remember) place_ = place;
    return S_OK;
  }

private:
  static constexpr int kTextSize = 1024;
  static constexpr std::streamsize kLargestFile = 65536;

  static HRESULT get(const std::string& text, LPSTR buffer, int size) {
    if (!buffer) return E_POINTER;
    if (size < 1) return E_INVALIDARG;
    // copy() answers how many characters it wrote, which is where the end mark goes: a size of 11
    // leaves room for 10.
    buffer[text.copy(buffer, static_cast<size_t>(size) - 1)] = '\0';
    return S_OK;
  }
  static HRESULT set(std::string& text, LPCSTR value, size_t size) {
    std::string_view given = value ? value : "";
    // The size counts the end mark: of MAX_PATH, 260, a text may fill 259. A longer one is refused
    // and the old text stays; null empties it.
    if (given.size() >= size) return E_INVALIDARG;
    text = given;
    return S_OK;
  }

  LinkFile link_;
  std::string place_;
};

}  // namespace

HRESULT findShellClass(REFCLSID clsid, REFIID iid, void** object) {
  return clsid == CLSID_ShellLink ? findFactory<ShellLink>(iid, object) : REGDB_E_CLASSNOTREG;
}

}  // namespace platform
