#pragma once

#include <string>

#include "engine/Component.h"

// Shows the picture of an avatar in the image on its object.
class AvatarImage : public Component {
    DESCRIBED(AvatarImage, Component)

public:
    // Takes the avatar's unique name. An image that is shown already changes when it is enabled next.
    void SetData(const std::string& avatarName) { _avatarName = avatarName; }

private:
    void Created() override;
    void Enabled() override { StartRoutine(LoadPicture()); }
    void Disabled() override { StopAllRoutines(); }
    Routine LoadPicture();

    Ref<Image> _avatarImage;
    std::string _avatarName;
};
