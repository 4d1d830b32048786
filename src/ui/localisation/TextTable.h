#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/Routine.h"
#include "services/core/LocalizedLanguage.h"

// The texts of one language by their keys.
using TextTable = std::unordered_map<std::string, std::string>;

// Each language has two: a small one for the time before the sign-on, which every client ships, and the main one with
// all texts, which is content like cards and pictures.
class TextTables {
public:
    enum class Outcome : uint8_t { Missing, Broken, Read };
    struct Result {
        Outcome Outcome = Outcome::Missing;
        TextTable Table;
    };

    // A table that is being read on a worker.
    class Load final : public AsyncOperation {
    public:
        bool IsDone() const override { return _state->IsDone; }
        // Once, when it is done.
        Result Take() { return std::move(_state->Result); }

    private:
        friend class TextTables;
        struct State {
            std::atomic<bool> IsDone = false;
            TextTables::Result Result;
        };
        std::shared_ptr<State> _state = std::make_shared<State>();
    };

    static Result ReadLoginTable(LocalizedLanguage language);
    static Ptr<Load> BeginMainTable(LocalizedLanguage language);

    // Paths without the extension.
    static std::string LoginTablePath(LocalizedLanguage language);
    static std::string MainTablePath(LocalizedLanguage language);
};
