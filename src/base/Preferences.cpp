/*
 * Keeps small values in memory, in one map for each type, and saves them together as one JSON
 * file. The free functions share one Store, which opens on first use: reads look into its maps,
 * and changes go through Change, which notes when the first unsaved one came. SaveWhenDue hands
 * the text to a writer thread a second later, while SaveNow writes on the calling thread. Both
 * first give the old file a second name. When the file cannot be read, Recover takes that older
 * one and lays the copies over it.
 */
#include "base/Preferences.h"

#include <chrono>
#include <filesystem>
#include <future>
#include <map>
#include <optional>
#include <utility>

#include "base/Fields.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/Stopwatch.h"

using namespace std::chrono_literals;

namespace {

// What the file holds. A key stands in one of the lists only.
struct StoredPreferences {
    DESCRIBED(StoredPreferences)

    std::map<std::string, int32_t> Integers;
    std::map<std::string, float> Floats;
    std::map<std::string, std::string> Texts;

    template <class T>
    static auto& Of(auto& stored) {
        if constexpr (std::is_same_v<T, int32_t>)
            return stored.Integers;
        else if constexpr (std::is_same_v<T, float>)
            return stored.Floats;
        else
            return stored.Texts;
    }
    bool Erase(const std::string& key) { return Integers.erase(key) + Floats.erase(key) + Texts.erase(key) > 0; }
    void Rename(const std::string& key, const std::string& to) {
        auto rename = [&](auto& values) {
            // The map node itself moves, so the value is not copied. An insert leaves an entry
            // that exists alone, so Preferences::Rename first makes sure that the new key is free.
            if (auto value = values.extract(key)) {
                value.key() = to;
                values.insert(std::move(value));
            }
        };
        rename(Integers);
        rename(Floats);
        rename(Texts);
    }
    void EraseEndingWith(std::string_view end) {
        auto erase = [end](auto& values) {
            std::erase_if(values, [end](const auto& each) { return each.first.ends_with(end); });
        };
        erase(Integers);
        erase(Floats);
        erase(Texts);
    }
};

DESCRIBE(StoredPreferences, Integers, Floats, Texts);

// None stands for a missing file and for a damaged one alike; the constructor asks for existence
// first to tell them apart.
std::optional<StoredPreferences> ReadFile(const std::string& path) {
    try {
        if (auto text = Files::Read(path))
            return Json::Read<StoredPreferences>(*text);
    } catch (const Json::Error&) {
    }
    return std::nullopt;
}

class Store {
public:
    Store()
        : _path(Files::Join(Files::PersistentFolder(), "preferences.json")),
          _before(_path + ".before"),
          _copies(Files::Join(Files::PersistentFolder(), "account.json")),
          _earlierCopies(_path + ".copies") {
        if (!Files::Exists(_path)) {
            // Players delete the file to get rid of a setting, not of their account.
            TakeCopies();
            return;
        }
        if (auto stored = ReadFile(_path))
            _stored = std::move(*stored);
        else
            Recover();
    }

    const StoredPreferences& Stored() const { return _stored; }

    // For a change of what is stored; it reaches the file later.
    StoredPreferences& Change() {
        // The time of the first unsaved change stays. If later ones moved it, a value that is set
        // anew on every frame would put off the save for ever.
        if (!_changedAt)
            _changedAt = MonotonicClock::Now();
        return _stored;
    }

    // Writes at once and on the calling thread, unlike the other changes. The exchange puts the
    // new text in and yields the old one, so an unchanged text costs no write.
    void KeepCopy(const std::string& key) {
        auto copies = ReadFile(_copies).value_or(StoredPreferences());
        const std::string& text = _stored.Texts[key];
        if (std::exchange(copies.Texts[key], text) == text)
            return;
        if (!Files::Write(_copies, Json::Write(copies)))
            Log::Error("The copy of " + key + " cannot be written to " + _copies + ". The preferences alone hold it.");
    }

    void DeleteAll() {
        Change() = {};
        Files::Delete(_copies);
        Files::Delete(_earlierCopies);
    }

    void SaveWhenDue() {
        if (_saving.valid() && _saving.wait_for(0s) == std::future_status::ready)
            FinishSaving();
        // One write at a time. What changes while it runs gets a time of its own and goes out with
        // the next save.
        if (_saving.valid() || !_changedAt || MonotonicClock::Now() - *_changedAt < 1s)
            return;
        // On a thread of its own, because a slow disk would stop the frame.
        _saving = std::async(std::launch::async, [this, text = TakeText()] { return WriteFile(text); });
    }

    // Waits for the running write first, so that two never work on the same file. If that one
    // failed, NoteResult marks the values as changed again and they are written here.
    void SaveNow() {
        FinishSaving();
        if (_changedAt)
            NoteResult(WriteFile(TakeText()));
    }

private:
    void Recover() {
        std::string damaged = _path + ".damaged";
        // Not all disks have second names.
        if (!KeepAs(damaged))
            Files::Move(_path, damaged);
        auto before = ReadFile(_before);
        Log::Warning("The preferences in " + _path + " are damaged. They are kept as " + damaged + "; " +
                     (before ? "the last good ones are used." : "all settings start anew."));
        _stored = before.value_or(StoredPreferences());
        TakeCopies();
        // Not by WriteFile, which could put the damaged file under the name of the last good one.
        Files::Write(_path, Json::Write(_stored));
    }

    // The later file wins: a text in both comes from _copies, and either one replaces what is
    // stored already.
    void TakeCopies() {
        for (const std::string& file : {_earlierCopies, _copies}) {
            for (auto& [key, text] : ReadFile(file).value_or(StoredPreferences()).Texts)
                _stored.Texts[key] = text;
        }
    }

    // The file itself under a second name: one that cannot be read could not be copied.
    bool KeepAs(const std::string& name) const {
        std::error_code error;
        // A hard link cannot be made under a name that is taken.
        std::filesystem::remove(name, error);
        std::filesystem::create_hard_link(_path, name, error);
        return !error;
    }

    // Runs on the calling thread before the writer starts, so the writer gets a finished text and
    // never touches _stored.
    std::string TakeText() {
        _changedAt.reset();
        return Json::Write(_stored, {.Indented = true});
    }

    // The link has to come before the write. It keeps the old contents only if the write puts a
    // new file in place, since both names share one file.
    bool WriteFile(const std::string& text) const {
        KeepAs(_before);
        return Files::Write(_path, text);
    }

    void FinishSaving() {
        if (_saving.valid())
            NoteResult(_saving.get());
    }

    // A failure counts as a new change, so the next try comes about a second later. Only the first
    // failure in a row is logged.
    void NoteResult(bool isSaved) {
        if (!isSaved)
            Change();
        if (!isSaved && !_hasFailed)
            Log::Error("The preferences cannot be written to " + _path + ". The client goes on trying.");
        _hasFailed = !isSaved;
    }

    std::string _path;
    // A second name of the file that the last save replaced.
    std::string _before;
    // The file for copies of the values that must not be lost with the others. It isn't named like those, because
    // players delete all that looks like their settings.
    std::string _copies;
    // Where earlier builds have it. It stays, for whoever goes back to one of them.
    std::string _earlierCopies;
    StoredPreferences _stored;
    std::optional<std::chrono::nanoseconds> _changedAt;
    // The destructor of a future from std::async waits for its thread. This member must stay below
    // the paths, which the writer still reads: members are destroyed from the last to the first.
    std::future<bool> _saving;
    bool _hasFailed = false;
};

// The optional is never destroyed, so nothing is saved by itself when the process ends; that takes
// a SaveNow.
std::optional<Store>& OpenStore() {
    static auto& store = *new std::optional<Store>;
    return store;
}

Store& TheStore() {
    auto& store = OpenStore();
    return store ? *store : store.emplace();
}

template <class T>
const T* Find(std::string_view key) {
    auto& values = StoredPreferences::Of<T>(TheStore().Stored());
    auto found = values.find(std::string(key));
    return found == values.end() ? nullptr : &found->second;
}

template <class T>
void Set(std::string_view key, T value) {
    const T* before = Find<T>(key);
    // Some values are set on every frame.
    if (before && *before == value)
        return;
    StoredPreferences& stored = TheStore().Change();
    std::string name(key);
    // The key leaves all three maps first, because it may have had another type. After SetInt on a
    // key that held a float, GetFloat gives its default.
    stored.Erase(name);
    StoredPreferences::Of<T>(stored)[std::move(name)] = std::move(value);
}

}  // namespace

int32_t Preferences::GetInt(std::string_view key, int32_t otherwise) {
    auto value = Find<int32_t>(key);
    return value ? *value : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) {
    auto value = Find<float>(key);
    return value ? *value : otherwise;
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
    auto value = Find<std::string>(key);
    return value ? *value : std::string(otherwise);
}

void Preferences::SetInt(std::string_view key, int32_t value) {
    Set(key, value);
}

void Preferences::SetFloat(std::string_view key, float value) {
    Set(key, value);
}

void Preferences::SetText(std::string_view key, std::string_view value) {
    Set(key, std::string(value));
}

bool Preferences::Has(std::string_view key) {
    return Find<int32_t>(key) || Find<float>(key) || Find<std::string>(key);
}

void Preferences::Delete(std::string_view key) {
    if (Has(key))
        TheStore().Change().Erase(std::string(key));
}

void Preferences::Rename(std::string_view key, std::string_view to) {
    if (Has(to))
        Delete(key);
    else if (Has(key))
        TheStore().Change().Rename(std::string(key), std::string(to));
}

void Preferences::DeleteEndingWith(std::string_view end) {
    TheStore().Change().EraseEndingWith(end);
}

void Preferences::DeleteAll() {
    TheStore().DeleteAll();
}

void Preferences::KeepCopy(std::string_view key) {
    // Without this check the lookup in Store::KeepCopy would add an empty text under the key.
    if (Find<std::string>(key))
        TheStore().KeepCopy(std::string(key));
}

void Preferences::SaveNow() {
    TheStore().SaveNow();
}

void Preferences::SaveWhenDue() {
    TheStore().SaveWhenDue();
}

// Changes not yet saved are lost, but a write that is running is waited for. The next access opens
// a new store and asks for the folder again.
void Preferences::Reload() {
    OpenStore().reset();
}
