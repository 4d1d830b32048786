#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "base/JsonValue.h"

struct sqlite3;

namespace LocalServer {

// Tells whoever runs the backend how to go on.
struct DamagedFile : std::runtime_error {
    DamagedFile(const std::string& file, const std::string& fault, const std::string& remedy = "")
        : runtime_error(file + " is damaged: " + fault + "\nIt stays as it is. " + remedy +
                        "To go on without its players, start localserver with --begin-anew, which keeps the file in a "
                        "folder beside.") {}
};

// The file with the players' state: a row for each record, as JSON. A thread of its own writes it, so that no match
// waits for the disk.
class Database {
public:
    // For file systems without file locks. Nothing else may use the files then.
    static void WorkWithoutLocks() { _hasLocks = false; }
    // Ends the program once another one has changed the file, deleted it or put another in its place: a backup, or the
    // players of a second computer. What is in memory would spoil those, or be lost without a word.
    static void EndWhenReplaced() { _endsWhenReplaced = true; }

    // Throws with a sentence for whoever runs the backend when the file cannot be used. It stays as it is.
    explicit Database(std::string file);
    Database(const Database&) = delete;
    // Writes what is left.
    ~Database();

    // The state as it was when the database was opened.
    JsonValue Read() const;

    // JSON texts by section and key; an empty one deletes the row. What is no record has an empty section.
    using Changes = std::map<std::pair<std::string, std::string>, std::string>;
    // All that `state` holds, in the form of `Read`.
    static Changes RowsOf(const JsonValue& state);
    // All of them or none. What cannot be written is tried again each second.
    void Write(Changes changes);
    // Calls `work` once all until now is written, or has failed to be: at once, or on the database's thread.
    void AfterWriting(std::function<void()> work);
    // Waits until all changes are written. False when that has failed.
    bool Finish();
    // The last try has failed, and nothing was written since.
    bool IsFailing() const { return _isFailing; }

private:
    using Clock = std::chrono::steady_clock;

    // One round of the thread.
    struct Work {
        Changes ToWrite;
        std::vector<std::function<void()>> Waiting;
        // The database ends: what cannot be written now is lost.
        bool IsFinal;
    };

    static sqlite3* Open(const std::string& file);
    void Prepare();
    void Run(const std::string& statements);
    void WriteAgainAndAgain();
    void EndIfReplaced();
    bool IsReplaced();
    // Waits for work. After a while it brings an empty one, so that the thread looks whether the file is replaced. None
    // when the database ends and nothing is left.
    std::optional<Work> TakeWork();
    void EndWriting(Changes unwritten);
    bool TryToWrite(const Changes& changes);
    void Save(const Changes& changes);

    static inline bool _hasLocks = true;
    static inline bool _endsWhenReplaced = false;

    const std::string _file;
    const std::unique_ptr<sqlite3, int (*)(sqlite3*)> _connection;
    // Another one after each change by another program. Only for the thread; empty while it is not known.
    std::string _dataVersion;

    // Guards all that the database and its thread share, which stands below it.
    std::mutex _mutex;
    std::condition_variable _hasWork;
    Changes _changes;
    std::vector<std::function<void()>> _waiting;
    bool _isWriting = false;
    bool _isEnding = false;
    // After a failure nothing is written until then.
    Clock::time_point _nextTry;

    std::atomic<bool> _isFailing = false;
    std::thread _thread;
};

}  // namespace LocalServer
