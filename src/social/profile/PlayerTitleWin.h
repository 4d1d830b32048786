#pragma once

#include <vector>

#include "engine/Component.h"

class LocalizeScrivenTelvo;
struct TitleData;

// Presents one title, on the banner of its rarity.
class PlayerTitleWin : public Component {
    DESCRIBED(PlayerTitleWin, Component)

public:
    void SetData(const Ptr<TitleData>& titleData);
    // An empty text leaves the title's own.
    void OverrideDescription(const std::string& localizedDescription);

private:
    Ref<LocalizeScrivenTelvo> _titleName;
    Ref<LocalizeScrivenTelvo> _titleDesc;
    // By rarity.
    std::vector<Ref<SceneObject>> _titleBanners;
};
