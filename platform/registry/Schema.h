#pragma once
#include <cstdint>

// The files of the registry, as a person meets them in the sqlite3 shell:
//
//   sqlite3 registry/machine 'SELECT * FROM reg'
//   sqlite3 registry/open/open "UPDATE entries SET data = 1 WHERE name = 'startLog'"
//
// "machine" holds the tree, "open" the subtrees that everybody may change. Where one of them belongs, a key
// of "machine" says in `opened` which key of "open" took its place.

namespace platform {

constexpr char kSchema[] = R"(
PRAGMA journal_mode = WAL;
CREATE TABLE keys (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  parent INTEGER REFERENCES keys ON DELETE CASCADE,
  name TEXT NOT NULL,
  opened INTEGER NOT NULL DEFAULT 0,
  changed INTEGER NOT NULL DEFAULT 0);
CREATE TABLE entries (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  key INTEGER NOT NULL REFERENCES keys ON DELETE CASCADE,
  name TEXT NOT NULL,
  type INTEGER NOT NULL,
  data NOT NULL);
CREATE INDEX keys_by_parent ON keys (parent);
CREATE INDEX keys_by_change ON keys (changed);
CREATE INDEX entries_by_key ON entries (key);

CREATE VIEW reg AS
  WITH RECURSIVE tree (key, path) AS (
    SELECT id, name FROM keys WHERE parent IS NULL
    UNION ALL
    SELECT id, ltrim(path || '\' || name, '\') FROM keys JOIN tree ON parent = key)
  SELECT path, name,
    CASE type WHEN 1 THEN 'REG_SZ' WHEN 3 THEN 'REG_BINARY' WHEN 4 THEN 'REG_DWORD'
      WHEN 7 THEN 'REG_MULTI_SZ' ELSE type END AS type,
    CASE typeof(data) WHEN 'blob' THEN hex(data) ELSE data END AS data
  FROM tree JOIN entries USING (key) ORDER BY path, entries.id;
)";

// A process loads the keys that are marked with a newer change than it has seen. The triggers set the marks,
// for the registry functions and for changes by hand alike. They mark a parent before its key goes: that key
// may have the newest mark.
constexpr char kTriggers[] = R"(
CREATE TRIGGER key_added AFTER INSERT ON keys BEGIN
  UPDATE keys SET changed = (SELECT max(changed) + 1 FROM keys) WHERE id = new.parent; END;
CREATE TRIGGER key_changed AFTER UPDATE OF name, opened ON keys BEGIN
  UPDATE keys SET changed = (SELECT max(changed) + 1 FROM keys) WHERE id = new.parent; END;
CREATE TRIGGER key_moved BEFORE UPDATE OF id, parent ON keys BEGIN
  SELECT raise(ABORT, 'keys cannot be moved'); END;
CREATE TRIGGER key_removed BEFORE DELETE ON keys BEGIN
  UPDATE keys SET changed = (SELECT max(changed) + 1 FROM keys) WHERE id = old.parent; END;
CREATE TRIGGER entry_added AFTER INSERT ON entries BEGIN
  UPDATE keys SET changed = (SELECT max(changed) + 1 FROM keys) WHERE id = new.key; END;
CREATE TRIGGER entry_changed AFTER UPDATE ON entries BEGIN
  UPDATE keys SET changed = (SELECT max(changed) + 1 FROM keys) WHERE id = new.key; END;
CREATE TRIGGER entry_moved BEFORE UPDATE OF id, key ON entries BEGIN
  SELECT raise(ABORT, 'values cannot be moved'); END;
CREATE TRIGGER entry_removed AFTER DELETE ON entries BEGIN
  UPDATE keys SET changed = (SELECT max(changed) + 1 FROM keys) WHERE id = old.key; END;
)";

// Every Windows has these. They belong to the administrators: if a program created one open to everyone,
// anybody could name the programs that Windows starts. Type 1 is a text; the browser opens pages and addresses.
constexpr char kMachineKeys[] = R"(
INSERT INTO keys (id, parent, name) VALUES
  (1, NULL, 'HKEY_LOCAL_MACHINE'),
  (2, 1, 'SOFTWARE'), (3, 2, 'Classes'),
  (4, 3, 'AppID'), (5, 3, 'CLSID'), (6, 3, 'Interface'),
  (7, 2, 'Microsoft'),
  (8, 1, 'SYSTEM'), (9, 8, 'CurrentControlSet'), (10, 9, 'Services'), (11, 9, 'Control'), (12, 11, 'Print'),
  (13, 12, 'Monitors'), (14, 12, 'Printers'),
  (15, 7, 'Windows'), (16, 15, 'CurrentVersion'), (17, 16, 'Explorer'), (18, 17, 'Shell Folders'),
  (19, 16, 'App Paths'), (20, 19, 'iexplore.exe'),
  (21, 3, '.htm'), (22, 3, 'htmlfile'), (23, 22, 'shell'), (24, 23, 'open'), (25, 24, 'command'),
  (26, 3, 'http'), (27, 26, 'shell'), (28, 27, 'open'), (29, 28, 'command');
INSERT INTO entries (key, name, type, data) VALUES
  (16, 'ProgramFilesDir', 1, 'C:\Program Files'), (16, 'MediaPath', 1, 'C:\WINDOWS\Media'),
  (20, '', 1, 'C:\Program Files\Internet Explorer\iexplore.exe'),
  (21, '', 1, 'htmlfile'),
  (25, '', 1, '"C:\Program Files\Internet Explorer\iexplore.exe" -nohome "%1"'),
  (29, '', 1, '"C:\Program Files\Internet Explorer\iexplore.exe" -nohome "%1"');
)";
constexpr int64_t kClassesKey = 3;
constexpr int kMachineShellFolders = 18;

constexpr char kUserKeys[] = R"(
INSERT INTO keys (id, parent, name) VALUES
  (1, NULL, 'HKEY_CURRENT_USER'), (2, 1, 'Software'), (3, 1, 'Control Panel'), (4, 3, 'International'),
  (5, 2, 'Microsoft'), (6, 5, 'Windows'), (7, 6, 'CurrentVersion'), (8, 7, 'Explorer'), (9, 8, 'Shell Folders');
INSERT INTO entries (key, name, type, data) VALUES (4, 'Locale', 1, '00000409'), (4, 'iCountry', 1, '1');
)";
constexpr int kUserShellFolders = 9;

// When this file has been deleted and made anew, no other key gets a number that "machine" knows from before.
constexpr char kOpenKeys[] = R"(
INSERT INTO keys (id, parent, name) VALUES (1, NULL, ''), (abs(random() % 1000000000000) * 1000000 + 2, 1, '');
DELETE FROM keys WHERE id > 1;
)";

}  // namespace platform
