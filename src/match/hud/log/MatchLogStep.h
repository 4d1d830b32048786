#pragma once

#include <string>

#include "engine/Component.h"

class Card3D;
class ClientCard;

// One step of a match in a list: a card, and what has become of it. In reserve.
class MatchLogStep : public Component {
    DESCRIBED(MatchLogStep, Component)

public:
    void SetCardData(Ptr<ClientCard> card);
    // One letter below the other.
    void SetSeparatorText(const std::string& text);
    void SetAttackChangeValue(int32_t change);
    void SetHealthChangeValue(int32_t change);
    void SetDeath();

private:
    Ref<Card3D> _cardPreview;
    Ref<Label> _separatorText;
    // Each lies on its picture.
    Ref<Label> _attackChangeText;
    Ref<Label> _healthChangeText;
    Ref<SceneObject> _deathMarker;
};

// A line of such a list. In reserve.
class MatchLogText : public Component {
    DESCRIBED(MatchLogText, Component)

public:
    void SetText(const std::string& text);
    void ToggleBackground(bool isShown);

private:
    Ref<Label> _text;
    Ref<Image> _background;
};
