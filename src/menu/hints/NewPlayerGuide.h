#pragma once

#include "base/Neighbour.h"

// Who leads a new player from the first start through the first purchase.
class NewPlayerGuide : public Neighbour<NewPlayerGuide> {
public:
    // Does the first step that is missing.
    virtual void GoToNextState() {}
    virtual void OnAvatarSelected() {}
    // A reward of the story leads the player out of it now.
    virtual bool IsLeadingOn() { return false; }
    virtual bool CanStartShopTutorial(bool /*showLogs*/) { return false; }
};
