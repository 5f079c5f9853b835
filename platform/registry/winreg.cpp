// The registry functions: what they make of their arguments and of their callers' buffers.

#include "platform/include/winreg.h"

#include <cstring>

#include "platform/base/Object.h"
#include "platform/registry/Registry.h"
#include "platform/security/Access.h"

namespace platform {
namespace {

using LooseKey = std::shared_ptr<const Key>;

/// What an HKEY names: a key of the tree or a loose one.
struct OpenKey : Object {
  explicit OpenKey(KeyId id) : id(id) {}
  // A set pointer is what marks a loose key; its id means nothing.
  explicit OpenKey(LooseKey key) : id(), loose(std::move(key)) {}

  const KeyId id;
  const LooseKey loose;
};

// Only who can do with a loose key gives room for it.
KeyId idOf(HKEY key, LooseKey* loose = nullptr) {
  // The predefined keys are no published objects, so they are compared before findObject is asked.
  if (key == HKEY_LOCAL_MACHINE) return Registry::instance().localMachine();
  if (key == HKEY_CLASSES_ROOT) return Registry::instance().classesRoot();
  if (key == HKEY_CURRENT_USER) return Registry::instance().currentUser();
  // A handle of another kind of object gives null here, as an unknown one does.
  auto open = std::dynamic_pointer_cast<OpenKey>(findObject(key));
  if (!open) throw RegistryFailure{ERROR_INVALID_HANDLE};
  if (open->loose) {
    // Functions that change something pass no room, and so refuse loose keys here.
    if (!loose) throw RegistryFailure{ERROR_ACCESS_DENIED};
    *loose = open->loose;
  }
  return open->id;
}

// Which is a KeyId or a LooseKey, and chooses the constructor of OpenKey.
template <class Which>
HKEY handleFor(const Which& key) {
  HANDLE handle = publish(std::make_shared<OpenKey>(key));
  if (!handle) throw RegistryFailure{ERROR_NOT_ENOUGH_MEMORY};
  return static_cast<HKEY>(handle);
}

/// The edge of every registry function. A call without an answer of its own has worked.
template <class Call>
LONG answer(bool argumentsAreValid, Call call) {
  // Bad arguments are refused before the registry is touched.
  if (!argumentsAreValid) return ERROR_INVALID_PARAMETER;
  auto work = [&](Registry& registry) -> LONG {
    if constexpr (std::is_void_v<decltype(call(registry))>) {
      call(registry);
      return ERROR_SUCCESS;
    } else {
      return call(registry);
    }
  };
  try {
    Registry& registry = Registry::instance();
    try {
      return work(registry);
    } catch (const RegistryFailure& failure) {
      // Damage is worth one more try if the repair has worked; other failures go on to the outer
      // catch, which makes them a code.
      if (!failure.isDamage || !registry.repair()) throw;
    }
    // The call can thus run twice. It should write the caller's results only after the registry
    // has answered, and not count on running once.
    return work(registry);
  } catch (const RegistryFailure& failure) {
    return failure.code;
  } catch (const std::bad_alloc&) {
    return ERROR_NOT_ENOUGH_MEMORY;
  }
}

// Every function that reads comes through here.
template <class Use>
LONG read(HKEY key, bool argumentsAreValid, Use use) {
  return answer(argumentsAreValid, [&](Registry& registry) {
    LooseKey loose;
    KeyId id = idOf(key, &loose);
    // A loose key is read directly, without the registry.
    return loose ? use(*loose) : registry.read(id, use);
  });
}

std::string_view text(LPCSTR given) {
  // A null name or path counts as an empty one.
  return given ? given : "";
}

bool isToChange(REGSAM access) {
  // Asks for any right that full access has and reading has not: KEY_READ gives false,
  // KEY_SET_VALUE true.
  return access & ((KEY_ALL_ACCESS & ~KEY_READ) | GENERIC_WRITE | GENERIC_ALL);
}

// Without a buffer only the size is told; a short one gets 234 and the size it should have.
LONG deliver(const Value& value, LPDWORD type, LPBYTE buffer, LPDWORD size) {
  if (type) *type = value.type;
  if (!size) return ERROR_SUCCESS;
  // The size is told before the room is compared, so that a short buffer learns it too: 4 bytes of
  // data and room for 2 give a size of 4 and ERROR_MORE_DATA.
  DWORD room = std::exchange(*size, static_cast<DWORD>(value.data.size()));
  if (!buffer) return ERROR_SUCCESS;
  if (room < value.data.size()) return ERROR_MORE_DATA;
  std::memcpy(buffer, value.data.data(), value.data.size());
  return ERROR_SUCCESS;
}

// The size counts the NUL before and not after.
LONG deliver(const std::string& name, LPSTR buffer, LPDWORD size) {
  // "abc" needs a size of 4 and leaves 3 in it. With 3 it fails, and the size stays as it was.
  if (*size <= name.size()) return ERROR_MORE_DATA;
  std::memcpy(buffer, name.c_str(), name.size() + 1);
  *size = static_cast<DWORD>(name.size());
  return ERROR_SUCCESS;
}

}  // namespace

HKEY publishKey(std::shared_ptr<const Key> key) {
  // The handle shares the key and keeps it alive. A null from publish goes to the caller, where
  // handleFor would throw.
  return static_cast<HKEY>(publish(std::make_shared<OpenKey>(std::move(key))));
}

LONG openToEveryone(HKEY key) {
  // idOf gets no room here, so a loose key ends in ERROR_ACCESS_DENIED.
  return answer(true, [&](Registry& registry) { registry.openToEveryone(idOf(key)); });
}

LONG closeAgain(HKEY key) {
  return answer(true, [&](Registry& registry) { registry.closeAgain(idOf(key)); });
}

}  // namespace platform

using namespace platform;

LONG WINAPI RegOpenKeyExA(HKEY key, LPCSTR path, DWORD, REGSAM access, PHKEY result) {
  return answer(result, [&](Registry& registry) -> LONG {
    KeyId found;
    LooseKey loose;
    KeyId from = idOf(key, &loose);
    if (loose) {  // nothing is below it
      // An empty path, or one of backslashes alone, opens the loose key itself once more.
      if (text(path).find_first_not_of('\\') != std::string_view::npos) return ERROR_FILE_NOT_FOUND;
      if (isToChange(access)) return ERROR_ACCESS_DENIED;
      *result = handleFor(loose);
      return ERROR_SUCCESS;
    }
    LONG code = registry.open(from, text(path), isToChange(access), found);
    // The caller's handle is written only on success.
    if (code == ERROR_SUCCESS) *result = handleFor(found);
    return code;
  });
}

LONG WINAPI RegCreateKeyA(HKEY key, LPCSTR path, PHKEY result) {
  // It has none of the bits that isToChange looks for, so the key is not opened as one to be
  // changed.
  constexpr REGSAM kWhatIsAllowed = 0x2000000;
  return RegCreateKeyExA(key, text(path).data(), 0, nullptr, REG_OPTION_NON_VOLATILE, kWhatIsAllowed, nullptr,
                         result, nullptr);
}

LONG WINAPI RegCreateKeyExA(HKEY key, LPCSTR path, DWORD, LPSTR, DWORD, REGSAM access,
                            LPSECURITY_ATTRIBUTES security, PHKEY result, LPDWORD disposition) {
  return answer(path && result, [&](Registry& registry) {
    KeyId id;
    // Below a loose key even opening an existing key this way is refused, since idOf gets no room.
    bool isNew = registry.create(idOf(key), path, isToChange(access), opensToEveryone(security), id);
    *result = handleFor(id);
    if (disposition) *disposition = isNew ? REG_CREATED_NEW_KEY : REG_OPENED_EXISTING_KEY;
  });
}

LONG WINAPI RegCloseKey(HKEY key) {
  // These have no object that could be closed, so closing them does nothing and succeeds.
  if (key == HKEY_LOCAL_MACHINE || key == HKEY_CLASSES_ROOT || key == HKEY_CURRENT_USER) return ERROR_SUCCESS;
  return answer(true, [&](Registry&) {
    LooseKey loose;
    idOf(key, &loose);  // refuses handles of other kinds
    CloseHandle(key);
  });
}

LONG WINAPI RegFlushKey(HKEY key) {
  return answer(true, [&](Registry& registry) {
    LooseKey loose;
    KeyId id = idOf(key, &loose);
    // A loose key has no file to flush, and the call succeeds.
    if (!loose) registry.flush(id);
  });
}

LONG WINAPI RegDeleteKeyA(HKEY key, LPCSTR path) {
  return answer(path, [&](Registry& registry) { registry.remove(idOf(key), path); });
}

LONG WINAPI RegQueryValueExA(HKEY key, LPCSTR name, LPDWORD, LPDWORD type, LPBYTE data, LPDWORD size) {
  // A buffer without a size is refused, as its room would be unknown. With neither, the call tells
  // only the type and whether the value exists.
  return read(key, size || !data, [&](const Key& found) -> LONG {
    const Value* value = found.findValue(text(name));
    return value ? deliver(*value, type, data, size) : ERROR_FILE_NOT_FOUND;
  });
}

LONG WINAPI RegSetValueExA(HKEY key, LPCSTR name, DWORD, DWORD type, const BYTE* data, DWORD size) {
  // Null data is allowed for an empty value only.
  return answer(data || size == 0, [&](Registry& registry) {
    registry.setValue(idOf(key), text(name), type, {reinterpret_cast<const char*>(data), size});
  });
}

LONG WINAPI RegDeleteValueA(HKEY key, LPCSTR name) {
  return answer(true, [&](Registry& registry) { registry.removeValue(idOf(key), text(name)); });
}

LONG WINAPI RegEnumKeyA(HKEY key, DWORD index, LPSTR name, DWORD size) {
  // The size is this function's own copy, so the caller does not learn the length of the name.
  return RegEnumKeyExA(key, index, name, &size, nullptr, nullptr, nullptr, nullptr);
}

LONG WINAPI RegEnumKeyExA(HKEY key, DWORD index, LPSTR name, LPDWORD size, LPDWORD, LPSTR keyClass,
                          LPDWORD classSize, FILETIME* lastWrite) {
  return read(key, name && size, [&](const Key& found) -> LONG {
    // The index counts in the order of folded names. A key made or deleted between two calls
    // shifts those behind it: after index 0 is deleted, the former 1 is the new 0.
    if (index >= found.keys.size()) return ERROR_NO_MORE_ITEMS;
    // Keys have no class here: it is told as empty, even when the name then does not fit.
    if (keyClass && classSize && *classSize > 0) *keyClass = 0;
    if (classSize) *classSize = 0;
    if (lastWrite) *lastWrite = {};
    return deliver(found.keys[index]->name, name, size);
  });
}

LONG WINAPI RegEnumValueA(HKEY key, DWORD index, LPSTR name, LPDWORD size, LPDWORD, LPDWORD type, LPBYTE data,
                          LPDWORD dataSize) {
  return read(key, name && size && (dataSize || !data), [&](const Key& found) -> LONG {
    // Values count in the order of their creation, unlike keys.
    if (index >= found.values.size()) return ERROR_NO_MORE_ITEMS;
    const Value& value = found.values[index];
    LONG code = deliver(value.name, name, size);
    // If the name does not fit, type, data and data size stay untouched. If only the data does not
    // fit, the name has been delivered already.
    return code == ERROR_SUCCESS ? deliver(value, type, data, dataSize) : code;
  });
}
