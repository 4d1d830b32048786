#pragma once

#include <any>
#include <string>
#include <vector>

#include "assets/CardBackAssetManager.h"
#include "engine/Component.h"
#include "match/session/PlayerControllerType.h"

class BoardState;
class Card3D;
class VisualDirector;

// What a director was aimed at. The board and the cards may be none.
struct VisualDirectorReferenceData {
    Ref<::BoardState> BoardState;
    Ref<Card3D> SourceCard;
    Ref<Card3D> TargetCard;
    Ref<Transform> MainRoot;
    PlayerControllerType OwnerPlayertype = PlayerControllerType::Count;
};

// For VisualDirector::SetCustomComponentData.
struct VisualDirectorKeywordData {
    std::string finalText;
};

// A part of an effect that shows something of the match, which the template cannot know.
class CustomVisualDirectorDataController : public Component {
    DESCRIBED(CustomVisualDirectorDataController, Component)

public:
    virtual void SetData(const std::any& data);
    virtual void OnDirectorSetData(const VisualDirectorReferenceData&) {}
    virtual void OnDirectorPlay(const VisualDirectorReferenceData&) {}
};

// Gives renderers the card back of the effect's owner.
class CardBackVisualDataController : public CustomVisualDirectorDataController {
    DESCRIBED(CardBackVisualDataController, CustomVisualDirectorDataController)

public:
    void OnDirectorSetData(const VisualDirectorReferenceData& data) override;

private:
    void Destroyed() override { ReleaseCardBack(); }
    void ReleaseCardBack();
    void SetMaterials(const Asset<Material>& material);

    bool UseTargetOwner = false;
    std::vector<Ref<Renderer>> _meshRenderers;
    std::vector<Ref<Renderer>> _particleRenderers;

    CardBackAssetManager::Receipt _receipt;
    int _newestRequest = 0;
};

// Shows copies of the effect's cards, which end with the effect.
class CopyCardVisualDataController : public CustomVisualDirectorDataController {
    DESCRIBED(CopyCardVisualDataController, CustomVisualDirectorDataController)

public:
    void OnDirectorSetData(const VisualDirectorReferenceData& data) override;

private:
    bool _copySourceCard = false;
    bool _copyTargetCard = false;
    // The effect's root unless given.
    Ref<::Transform> _sourceRoot;
    Ref<::Transform> _targetRoot;
};

// Shows the text of a VisualDirectorKeywordData.
class KeywordVisualDataController : public CustomVisualDirectorDataController {
    DESCRIBED(KeywordVisualDataController, CustomVisualDirectorDataController)

public:
    void SetData(const std::any& data) override;

private:
    Ref<Label> _textField;
};

// Lets a timeline show and hide the director's cards, by setting the triggers.
class VisualDirectorCardEnable : public Component {
    DESCRIBED(VisualDirectorCardEnable, Component)

private:
    void EachFrame() override;

    Ref<::VisualDirector> VisualDirector;
    bool TriggerSourceEnabled = false;
    bool TriggerTargetEnabled = false;
    bool TriggerSourceDisabled = false;
    bool TriggerTargetDisabled = false;
};

// An object that is shown again begins a new trail.
class TrailRenderFix : public Component {
    DESCRIBED(TrailRenderFix, Component)

private:
    void Enabled() override;
};
