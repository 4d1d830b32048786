#pragma once

#include <vector>

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "services/core/LocalizedLanguage.h"
#include "services/features/progress/Stats.h"

class LocalizeScrivenTelvo;

// A match that the player has played: the way of playing, both decks, the opponent and the outcome.
class MatchEntry : public Component {
    DESCRIBED(MatchEntry, Component)

public:
    void SetData(const PlayedMatch& match);

private:
    Ref<LocalizeScrivenTelvo> _winLossText;
    Ref<Image> _matchTypeImage;
    Ref<LocalizeScrivenTelvo> _matchTypeText;
    std::vector<Ref<Image>> _userDeckImages;
    std::vector<Ref<Image>> _opponentDeckImages;
    Ref<Label> _opponentName;
    // Only where a match is a flag: those of a victory, a defeat and a draw.
    std::vector<Asset<Sprite>> _flags;
    Ref<Image> _flag;
    Ref<SceneObject> _laurel;
    Colour _winColour;
    Colour _lossColour;
};

// The player's last matches. It follows the stats service, and never asks it.
class MatchList : public Component {
    DESCRIBED(MatchList, Component)

public:
    // Only rows that are buttons raise it.
    Event<> OnMatchClicked;

private:
    void EachFrame() override;
    void UpdateUi(const std::vector<PlayedMatch>& matchList);

    Ref<SceneObject> _noMatchesNotification;
    Ref<MatchEntry> _matchEntryTemplate;
    Ref<SceneObject> _matchEntryContainer;
    // 0 = all.
    int32_t _maxToShow = 0;

    int32_t _shownDataId = 0;
    LocalizedLanguage _shownLanguage{};
};
