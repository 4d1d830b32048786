#pragma once

#include <optional>

#include "match/input/BoardInput.h"
#include "match/input/pointer/InputState.h"
#include "match/input/pointer/RawInput.h"

// Lets the opponent and those who watch see what the player points at or drags. Only changes are sent.
class InputVisualizer {
public:
    void Update(const BoardInput& input, const RawInput& raw, const InputState& state);
    bool IsShowing() const { return _visualizationState.has_value(); }
    // Until then the others see nothing, so that a secret choice stays one.
    float SecretChoiceHideTime() const { return _secretChoiceHideTime; }

private:
    struct Shown {
        CcgRpc::HistoryType Type;
        CardNetUid Card = {};
        int32_t DragLaneIndex = 0;

        friend bool operator==(const Shown&, const Shown&) = default;
    };

    static std::optional<Shown> Describe(const BoardInput& input, const RawInput& raw, const InputState& state);
    static void Send(const BoardInput& input, const Shown& shown);

    std::optional<Shown> _visualizationState;
    float _secretChoiceHideTime = 0;
};
