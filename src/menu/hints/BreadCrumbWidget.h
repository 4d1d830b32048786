#pragma once

#include <optional>

#include "engine/SceneObject.h"
#include "engine/ui/UiEvents.h"
#include "menu/hints/BreadCrumbData.h"

struct QuestDescription;

// Marks the button that leads towards a new player's next quest.
class BreadCrumbWidget : public Component, public PointerEnterHandler, public PointerExitHandler {
    DESCRIBED(BreadCrumbWidget, Component)

public:
    BreadCrumbData::Location Location() const { return _location; }
    void SetLocation(BreadCrumbData::Location location);
    bool ShouldBeVisible();
    void PlayShowAnimation();

    // Tells which quest it is.
    void OnPointerEnter(PointerEvent&) override;
    void OnPointerExit(PointerEvent&) override;

private:
    void Created() override;
    void Enabled() override { UpdateUi(); }
    void UpdateUi();
    // The quest that decides about the marker; none when the player has no quest that leads here.
    Ptr<QuestDescription> FindQuest() const;

    Ref<SceneObject> _visuals;
    BreadCrumbData::Location _location = BreadCrumbData::Location::BREAD_CRUMB_LOCATION_INVALID;
    // Whether the player's group sees markers. Asked once, so that a marker doesn't change its mind.
    std::optional<bool> _isAbTestingEnabled;
};
