#include "localserver/Database.h"

#include <cerrno>
#include <cstdlib>
#include <future>

#include <sqlite3.h>

#include "base/Format.h"
#include "base/Log.h"

namespace LocalServer {

namespace {

constexpr int Version = 1;
// How long a write waits for other programs that have the file open.
constexpr int MostMillisecondsLocked = 1000;
constexpr std::chrono::seconds BetweenTries(1);
constexpr std::chrono::seconds BetweenLooks(1);

struct Fault : std::runtime_error {
    explicit Fault(sqlite3* connection) : runtime_error(Reason(connection)), Code(sqlite3_errcode(connection)) {}
    int Code;

private:
    static std::string Reason(sqlite3* connection) {
        const int code = sqlite3_errcode(connection);
        // A journal is made for each change.
        if (code == SQLITE_CANTOPEN)
            return "its folder takes no new file, maybe because the disk is full";
        // Only some calls tell a full disk from a broken one.
        const int cause = code == SQLITE_IOERR ? sqlite3_system_errno(connection) : 0;
        if (cause == EDQUOT)
            return "your share of the disk is full";
        return cause == ENOSPC ? "the disk is full" : sqlite3_errmsg(connection);
    }
};

class Statement {
public:
    Statement(sqlite3* connection, std::string_view text)
        : _connection(connection), _statement(nullptr, &sqlite3_finalize) {
        sqlite3_stmt* statement = nullptr;
        Check(sqlite3_prepare_v2(connection, text.data(), static_cast<int>(text.size()), &statement, nullptr));
        _statement.reset(statement);
    }

    // Once the statement has run, it can do so again with other values.
    template <class... Texts>
    void Run(const Texts&... values) {
        Check(sqlite3_reset(_statement.get()));
        int parameter = 0;
        (Bind(++parameter, values), ...);
        while (Next()) {
        }
    }
    bool Next() {
        const int result = sqlite3_step(_statement.get());
        if (result != SQLITE_ROW && result != SQLITE_DONE)
            throw Fault(_connection);
        return result == SQLITE_ROW;
    }
    std::string Text(int column) const {
        const auto* text = static_cast<const char*>(sqlite3_column_blob(_statement.get(), column));
        return {text, text + sqlite3_column_bytes(_statement.get(), column)};
    }

private:
    void Bind(int parameter, const std::string& value) {
        Check(sqlite3_bind_text64(_statement.get(), parameter, value.data(), value.size(), SQLITE_STATIC, SQLITE_UTF8));
    }
    void Check(int result) const {
        if (result != SQLITE_OK)
            throw Fault(_connection);
    }

    sqlite3* _connection;
    std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> _statement;
};

// Ends its statement: while one is open, the journal's mode cannot be set.
std::string FirstValue(sqlite3* connection, std::string_view query) {
    Statement statement(connection, query);
    statement.Next();
    return statement.Text(0);
}

}  // namespace

sqlite3* Database::Open(const std::string& file) {
    sqlite3* connection = nullptr;
    int result = sqlite3_open_v2(file.c_str(), &connection, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE,
                                 _hasLocks ? nullptr : "unix-none");
    // The shared memory of an earlier build's log needs locks, too. In exclusive mode the database does without it.
    if (result == SQLITE_OK && !_hasLocks)
        result = sqlite3_exec(connection, "PRAGMA locking_mode = EXCLUSIVE", nullptr, nullptr, nullptr);
    if (result == SQLITE_OK)
        return connection;
    sqlite3_close(connection);
    throw std::runtime_error(file + " cannot be opened: " + sqlite3_errstr(result));
}

Database::Database(std::string file) : _file(std::move(file)), _connection(Open(_file), &sqlite3_close) {
    try {
        Prepare();
    } catch (const Fault& fault) {
        if (fault.Code == SQLITE_CORRUPT || fault.Code == SQLITE_NOTADB)
            throw DamagedFile(_file, fault.what());
        throw std::runtime_error(_file + " cannot be used: " + fault.what());
    }
    _thread = std::thread([this] { WriteAgainAndAgain(); });
}

Database::~Database() {
    {
        std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _hasWork.notify_one();
    _thread.join();
}

void Database::Run(const std::string& statements) {
    if (sqlite3_exec(_connection.get(), statements.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        throw Fault(_connection.get());
}

void Database::Prepare() {
    sqlite3_busy_timeout(_connection.get(), MostMillisecondsLocked);
    const int version = std::stoi(FirstValue(_connection.get(), "PRAGMA user_version"));
    if (version > Version)
        throw std::runtime_error(_file + " was written by a newer build of the backend. Start that one.");
    if (std::string fault = FirstValue(_connection.get(), "PRAGMA quick_check(1)"); fault != "ok")
        throw DamagedFile(_file, fault);
    // No log, because backups and syncing tools bring the file and its log from different moments, and the wrong log
    // damages the file. What players have had erased must not stay in free pages.
    Run("PRAGMA journal_mode = DELETE; PRAGMA locking_mode = NORMAL; PRAGMA synchronous = EXTRA;"
        "PRAGMA secure_delete = ON;"
        "BEGIN IMMEDIATE;"
        "CREATE TABLE IF NOT EXISTS records"
        " (section TEXT NOT NULL, key TEXT NOT NULL, value TEXT NOT NULL, PRIMARY KEY (section, key));"
        // Earlier builds kept what each player was doing.
        "DELETE FROM records WHERE section = 'presence';"
        "PRAGMA user_version = " +
        std::to_string(Version));
    try {
        Run("COMMIT");
    } catch (const Fault& fault) {
        // Another program reads the file, maybe for hours. One of this version can do without the change.
        if (fault.Code != SQLITE_BUSY || version < Version)
            throw;
        Run("ROLLBACK");
    }
}

JsonValue Database::Read() const {
    JsonValue state;
    // In the order in which the records were added.
    Statement rows(_connection.get(), "SELECT section, key, value, rowid FROM records ORDER BY rowid");
    while (rows.Next()) {
        const std::string section = rows.Text(0), key = rows.Text(1);
        try {
            (section.empty() ? state : state.Member(section)).Set(key, JsonValue::Parse(rows.Text(2)));
        } catch (const Json::Error& error) {
            // Names the row by its number, because players choose some of the keys and this text goes into a shell.
            throw DamagedFile(_file, Format("the record {0} of {1}: {2}", key, section, error.what()),
                              Format("This record alone can be corrected, or deleted:\n"
                                     "    sqlite3 '{0}' 'DELETE FROM records WHERE rowid = {1}'\n",
                                     _file, rows.Text(3)));
        }
    }
    return state;
}

Database::Changes Database::RowsOf(const JsonValue& state) {
    Changes rows;
    for (const auto& [name, section] : state.Members()) {
        if (!section.IsObject())
            rows[{"", name}] = section.Write();
        for (const auto& [key, record] : section.Members())
            rows[{name, key}] = record.Write();
    }
    return rows;
}

void Database::Write(Changes changes) {
    if (changes.empty())
        return;
    {
        std::lock_guard lock(_mutex);
        changes.merge(_changes);
        _changes = std::move(changes);
    }
    _hasWork.notify_one();
}

void Database::AfterWriting(std::function<void()> work) {
    {
        std::lock_guard lock(_mutex);
        if (_isWriting || !_changes.empty()) {
            _waiting.push_back(std::move(work));
            work = nullptr;
        }
    }
    if (work)
        return work();
    _hasWork.notify_one();
}

bool Database::Finish() {
    {
        std::lock_guard lock(_mutex);
        _nextTry = {};
    }
    auto end = std::make_shared<std::promise<void>>();
    AfterWriting([end] { end->set_value(); });
    end->get_future().wait();
    std::lock_guard lock(_mutex);
    return _changes.empty();
}

void Database::WriteAgainAndAgain() {
    while (std::optional<Work> work = TakeWork()) {
        EndIfReplaced();
        const bool isWritten = TryToWrite(work->ToWrite);
        EndWriting(isWritten ? Changes() : std::move(work->ToWrite));
        for (const auto& next : work->Waiting)
            next();
        if (!isWritten && work->IsFinal)
            return;
    }
}

void Database::EndIfReplaced() {
    if (!_endsWhenReplaced || !IsReplaced())
        return;
    Log::Error("Another program has changed, replaced or deleted " + _file +
               ". The backend ends without writing anything more.");
    std::_Exit(EXIT_FAILURE);
}

bool Database::IsReplaced() {
    int hasMoved = 0;
    sqlite3_file_control(_connection.get(), nullptr, SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    if (hasMoved)
        return true;
    try {
        const std::string before = std::exchange(_dataVersion, FirstValue(_connection.get(), "PRAGMA data_version"));
        return !before.empty() && before != _dataVersion;
    } catch (const Fault&) {
        // Another program holds the file, say. The next look tells.
        return false;
    }
}

std::optional<Database::Work> Database::TakeWork() {
    std::unique_lock lock(_mutex);
    while (true) {
        const bool mayTry = _isEnding || Clock::now() >= _nextTry;
        if (!_waiting.empty() || (!_changes.empty() && mayTry)) {
            _isWriting = true;
            return Work{.ToWrite = mayTry ? std::exchange(_changes, {}) : Changes(),
                        .Waiting = std::exchange(_waiting, {}),
                        .IsFinal = _isEnding};
        }
        if (_isEnding)
            return std::nullopt;
        if (!_changes.empty())
            _hasWork.wait_until(lock, _nextTry);
        else if (_hasWork.wait_for(lock, BetweenLooks) == std::cv_status::timeout)
            return Work();
    }
}

void Database::EndWriting(Changes unwritten) {
    std::lock_guard lock(_mutex);
    _isWriting = false;
    if (unwritten.empty())
        return;
    // Where a record has changed again since, the newer change counts.
    _changes.merge(unwritten);
    _nextTry = Clock::now() + BetweenTries;
}

bool Database::TryToWrite(const Changes& changes) {
    if (changes.empty())
        return true;
    try {
        Save(changes);
    } catch (const Fault& fault) {
        // A full disk changes the data version, too. Waiting for another program doesn't, and that one may change the
        // file.
        if (fault.Code != SQLITE_BUSY)
            _dataVersion.clear();
        if (!_isFailing.exchange(true))
            Log::Error("The players' state cannot be saved in " + _file +
                       ", and the backend goes on trying: " + fault.what());
        return false;
    }
    if (_isFailing.exchange(false))
        Log::Info("The players' state is saved again.");
    return true;
}

void Database::Save(const Changes& changes) {
    Run("BEGIN IMMEDIATE");
    try {
        // This may have waited for another program, which has changed the file meanwhile.
        EndIfReplaced();
        Statement write(
            _connection.get(),
            "INSERT INTO records VALUES (?, ?, ?) ON CONFLICT (section, key) DO UPDATE SET value = excluded.value");
        Statement erase(_connection.get(), "DELETE FROM records WHERE section = ? AND key = ?");
        for (const auto& [row, text] : changes) {
            const auto& [section, key] = row;
            if (text.empty())
                erase.Run(section, key);
            else
                write.Run(section, key, text);
        }
        Run("COMMIT");
    } catch (const Fault&) {
        // Some faults have ended the transaction already.
        sqlite3_exec(_connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

}  // namespace LocalServer
