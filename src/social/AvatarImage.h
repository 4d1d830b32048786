#pragma once

#include <string>

#include "engine/Component.h"

// Shows the picture of an avatar in the image on its object.
class AvatarImage : public Component {
    DESCRIBED(AvatarImage, Component)

public:
    // By its unique name. Seen from the next time on that the picture appears.
    void SetData(const std::string& avatarName) { _avatarName = avatarName; }

private:
    void Created() override;
    void Enabled() override { StartRoutine(LoadPicture()); }
    Routine LoadPicture();

    Ref<Image> _avatarImage;
    std::string _avatarName;
};
