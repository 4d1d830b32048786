#include "social/quests/QuestEntry.h"

#include <algorithm>

#include "assets/AssetCatalog.h"
#include "assets/UIResourceManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/MurmurHash3.h"
#include "base/Text.h"
#include "config/GameManager.h"
#include "config/modes/Goods.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/input/Mouse.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "services/features/shop/Packages.h"
#include "social/quests/QuestEntryCompletionWidget.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipManager.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationKeys.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(QuestEntry, _questImage, _bannerImage, _titleText, _gameText, _descriptionText, _progress, _progressBar,
         _flame, _progressText, _rewardLevelText, _rewardGoldImage, _rewardGemImage, _rewardPackImage,
         _rewardCardBackImage, _removeButton, _questButton, _goldCompletionWidget, _gemsCompletionWidget,
         _packsCompletionWidget, _cardBackCompletionWidget, _sharedCompletionElements, _newFx, _isExpanded, _keywords);

namespace {

constexpr const char* CompleteQuestSfxName_ = "ui_questreward_gem";
constexpr const char* CompleteQuestPacksSfxName_ = "globalui_experience_gained";
// The banner of new players' quests is drawn by a material instead of its picture.
constexpr const char* NPE_BannerImage = "NPQ-Banner";
constexpr const char* NPE_MaterialPath = "ContentPack008/Materials/UI/UI_Breadcrumb_Banner";
// The quests that pay a card back, by their unique names.
constexpr const char* Karsith_CB_Quest = "Orlam_3";
constexpr const char* Umbrath_CB_Quest = "GrendakIntro_2";

std::string InventoryIcon(const std::string& name) {
    return "AppBase/UI/Sprites/Core/InventoryIcons/" + name;
}

std::string PackIcon(const std::string& cardPackType) {
    const std::string type = Text::ToLower(cardPackType);
    std::string named = "core";
    for (const CardSetGoods& set : CardSetGoods::All()) {
        if (const std::string name = Text::ToLower(set.Filter); set.HasPacks() && type.find(name) != std::string::npos)
            named = name;
    }
    return InventoryIcon("pack-" + named + "-sm");
}

// Empty for a quest that pays no card back.
std::string CardBackIcon(int32_t questTypeHash) {
    if (questTypeHash == MurmurHash3::Hash(Karsith_CB_Quest))
        return InventoryIcon("cardback-karsith-sm");
    if (questTypeHash == MurmurHash3::Hash(Umbrath_CB_Quest))
        return InventoryIcon("cardback-umbrath-sm");
    return {};
}

// When the content lacks a text, the label tells which one.
void ShowText(LocalizeScrivenTelvo& label, const LocalizedStringKey& key, const char* what, const Quest& quest) {
    if (key.RawKey.empty())
        label.SetLocalizedText(what + quest.ResourceId.UniqueName);
    else
        label.SetKey(key.RawKey);
}

void PlayToast() {
    AudioPlaybackManager::PlayFxSfxAudio("ui-questtoast", 0);
}

}  // namespace

void QuestEntry::Created() {
    _removeButton->OnClick.Add(this, &QuestEntry::AskToRemove);
    _removeButton->SetNavigation({.Mode = NavigationMode::None});
    _questButton->OnClick.Add(this, [this] {
        if (!SettingsManager::UseGamepad())
            OnQuestClicked(*this);
    });
}

// --- What it shows ---

void QuestEntry::SetData(const QuestDescription& quest, bool allowRemoveBtn) {
    _questDisplayData = {quest.typeNameHash, quest.numAchieved, quest.numAchievedSeen};
    const bool isComplete = quest.numAchieved >= quest.numRequired;
    UpdateQuestDataUi(quest.typeNameHash, isComplete);
    const Payment payment = FindPayment(quest.typeNameHash, Reward::Of(quest));
    ShowReward(payment);
    if (isComplete)
        PlayCompletion(payment);
    StartRoutine(ShowProgress(std::max(quest.numAchievedSeen, 0), quest.numAchieved, quest.numRequired));
    _showRemoveBtn = allowRemoveBtn && quest.isSkippable;
    RestoreRemoveBtnVisibility();
}

void QuestEntry::SetDataForChoice(const QuestChoiceStruct& questChoice) {
    _questDisplayData = {._typeNameHash = questChoice.questTypeHash, ._isChoice = true};
    UpdateUiExpanded(questChoice.questTypeHash, Reward::Of(questChoice));
}

void QuestEntry::UpdateUiExpanded(int32_t questTypenameHash, const Reward& reward) {
    UpdateQuestDataUi(questTypenameHash, false);
    ShowReward(FindPayment(questTypenameHash, reward));
    _showRemoveBtn = false;
    HideRemoveBtn();
    _progress->SetActive(false);
}

void QuestEntry::UpdateQuestDataUi(int32_t questTypeHash, bool isComplete) {
    StopAllRoutines();
    for (const auto& widget :
         {_goldCompletionWidget, _gemsCompletionWidget, _packsCompletionWidget, _cardBackCompletionWidget}) {
        if (widget)
            widget->ResetUi();
    }
    for (const Ref<SceneObject>& element : _sharedCompletionElements)
        element->SetActive(false);
    if (_newFx)
        _newFx->SetActive(false);

    Ptr<Quest> quest = FindById(GameManager::Instance().Config->Quests, questTypeHash);
    if (!quest)
        return _gameText->SetLocalizedText(Format("Failed to find quest data with hash:{0}", questTypeHash));
    const QuestUi& ui = quest->Ui;
    const bool celebrates = isComplete && _isExpanded && !ui.CompletionPortraitImage.empty();
    ShowPicture(_portrait, _questImage, celebrates ? ui.CompletionPortraitImage : ui.GiverPortraitImage);
    ShowBanner(ui.BannerImage);
    ShowText(*_titleText, ui.TitleText, "Title:", *quest);
    ShowText(*_gameText, ui.GameText, "GameText:", *quest);
    if (isComplete)
        ShowText(*_descriptionText, ui.PostCompletion, "PostCompletion:", *quest);
    else
        ShowText(*_descriptionText, ui.Description, "Description:", *quest);
}

void QuestEntry::ShowPicture(LatestPicture& picture, const Ref<Image>& image, const std::string& path) {
    if (!path.empty())
        return picture.Show(image, path);
    picture.Stop();
    image->SetSprite(UIResourceManager::Instance()->invalidImageSprite);
    image->SetEnabled(true);
}

void QuestEntry::ShowBanner(const std::string& name) {
    if (name.ends_with(NPE_BannerImage)) {
        _banner.Stop();
        // An image without a picture or material is a white area.
        if (!_bannerImage->Sprite() && _bannerImage->HasDefaultMaterial())
            _bannerImage->SetEnabled(false);
        StartRoutine(LoadBannerMaterial());
        return;
    }
    _bannerImage->SetMaterial(nullptr);
    ShowPicture(_banner, _bannerImage, name);
}

Routine QuestEntry::LoadBannerMaterial() {
    auto load = AssetCatalog::Instance()->LoadAssetFromPathAsync<Material>(NPE_MaterialPath);
    if (load)
        co_await load;
    Asset<Material> material = load ? load->GetAsset<Material>() : nullptr;
    if (!material) {
        Log::Error(Format("The quest banner {0} could not be loaded; the old one stays.", NPE_MaterialPath));
        co_return;
    }
    _bannerImage->SetMaterial(material);
    _bannerImage->SetSprite(nullptr);
    _bannerImage->SetEnabled(true);
}

QuestEntry::Payment QuestEntry::FindPayment(int32_t questTypeHash, const Reward& reward) const {
    const ServicesManager& services = *ServicesManager::Instance();
    const ProfileStruct& profile = services.Profile->ProfileDescription();
    if (reward.numGold > 0)
        return {_rewardGoldImage, _goldCompletionWidget, reward.numGold, profile.gold};
    if (reward.numGems > 0)
        return {_rewardGemImage, _gemsCompletionWidget, reward.numGems, profile.gems};
    if (reward.numCardPacks > 0)
        return {_rewardPackImage, _packsCompletionWidget, reward.numCardPacks,
                services.Packages->TotalPackagesRemaining(), PackIcon(reward.cardPackType)};
    if (std::string path = CardBackIcon(questTypeHash); !path.empty())
        return {_rewardCardBackImage, _cardBackCompletionWidget, 0, 0, path};
    return {};
}

void QuestEntry::ShowReward(const Payment& payment) {
    if (!payment.Picture.empty())
        _rewardIcon.Show(payment.Icon, payment.Picture);
    for (const Ref<Image>& image : {_rewardGoldImage, _rewardGemImage, _rewardPackImage, _rewardCardBackImage})
        image->Object().SetActive(image == payment.Icon);
    _rewardLevelText->SetText(std::to_string(payment.Count));
    _rewardLevelText->Object().SetActive(payment.Count > 0);
}

void QuestEntry::PlayCompletion(const Payment& payment) {
    if (!payment.Counter)
        return;
    const bool isMoney = payment.Picture.empty();
    if (!isMoney)
        _flyInIcon.Show(payment.Counter->FlyInRewardImage, payment.Picture);
    AudioPlaybackManager::PlayFxSfxAudio(isMoney ? CompleteQuestSfxName_ : CompleteQuestPacksSfxName_, 0);
    payment.Counter->PlayAnimation(_rewardLevelText, payment.Count, payment.Owned, _sharedCompletionElements);
}

Routine QuestEntry::ShowProgress(int32_t from, int32_t to, int32_t numRequired) {
    constexpr float Seconds = 1;
    auto show = [this, numRequired](float value, float) {
        const float part = std::min(value / static_cast<float>(std::max(numRequired, 1)), 1.0f);
        _progressBar->SetFillAmount(part);
        _flame->SetAnchors({part, 0.5f}, {part, 0.5f});
        _flame->Object().SetActive(part > 0);
        _progressText->SetText(Format("{0} / {1}", static_cast<int32_t>(value), numRequired));
    };
    _progress->SetActive(true);
    show(static_cast<float>(from), 0);
    co_await AnimationUtils::TweenValue(static_cast<float>(from), static_cast<float>(to), Seconds, Curve::Linear, show);
}

void QuestEntry::StartNewQuestAnim(float delay) {
    constexpr float Seconds = 0.4f;
    Tween::Scale(Transform(), {1, 1, 1}, {.From = Vector3(1.5f, 1.5f, 1), .Seconds = Seconds, .Delay = delay});
    // The entry stays invisible until its turn comes, or it would blink.
    GetComponent<CanvasGroup>()->SetAlpha(0);
    Tween::Alpha(*GetComponent<CanvasGroup>(), 1, {.From = 0, .Seconds = Seconds, .Delay = delay});
    if (!_newFx)
        return PlayToast();

    _newFx->SetActive(true);
    auto toBack = [effect = _newFx] { effect->SetAsFirstSibling(); };
    Ref<CanvasGroup> group = _newFx->GetComponent<CanvasGroup>();
    if (!group)
        return toBack();
    _newFx->SetAsLastSibling();
    auto settle = [effect = _newFx] {
        PlayToast();
        Tween::Scale(effect->Transform(), {1, 1, 1}, {.Seconds = Seconds / 4});
    };
    Tween::Scale(_newFx->Transform(), {1.1f, 1.1f, 1},
                 {.From = Vector3(), .Seconds = Seconds * 3 / 4, .Delay = delay, .OnEnd = settle});
    Tween::Alpha(*group, 1, {.From = 0, .Seconds = Seconds / 2, .Delay = delay, .OnEnd = toBack});
}

bool QuestEntry::IsEqualDisplayData(const QuestDescription& quest) const {
    return _questDisplayData == QuestDisplayData{quest.typeNameHash, quest.numAchieved, quest.numAchievedSeen};
}

Ref<Selectable> QuestEntry::GetSelectable() const {
    return _questButton;
}

// --- Pointing at it ---

void QuestEntry::OnPointerEnter(PointerEvent&) {
    OnQuestPointerEnter(*this);
    ExplainKeyword();
}

void QuestEntry::OnPointerExit(PointerEvent&) {
    OnQuestPointerExit(*this);
    // A finger is gone before anybody can read: its next press hides the explanation.
    if (!SettingsManager::Instance()->UseTouchInput())
        TooltipManager::Instance()->HideTooltip();
}

void QuestEntry::ExplainKeyword() const {
    Ptr<Quest> quest = FindById(GameManager::Instance().Config->Quests, TypeNameHash());
    auto keyword = quest ? _keywords.find(quest->ResourceId.UniqueName) : _keywords.end();
    if (keyword == _keywords.end())
        return;
    TooltipShowSettings settings;
    settings.SetLocalizedMessages({"<b>" + Localized(LocalizationKeys::GetMechanicTitle(keyword->second)) + "</b>\n" +
                                   Localized(LocalizationKeys::GetMechanicText(keyword->second))});
    settings.delaySeconds = 0.75f;
    // The explanation lies below the whole list, so that it covers no quest. Its width is that of the line there, which
    // grows with the board.
    const SceneObject& list = *Object().Parent();
    settings.fixedWidth = 1030 * list.Parent()->Transform().LocalScale().x;
    settings.anchorRectTransform = &Rectangle::Of(list.Transform());
    settings.anchorEdge = RectangleEdge::Bottom;
    settings.tooltipEdge = RectangleEdge::Top;
    settings.anchorEdgeOffset = settings.tooltipEdgeOffset = 0.5f;
    settings.distanceFromAnchor = 6;
    TooltipManager::Instance()->ShowTooltip(settings, &Object());
}

// --- Removing the quest ---

bool QuestEntry::IsPointerOnRemoveBtn() const {
    const Ref<Camera> camera = Canvas::Of(Object())->Camera();
    return _showRemoveBtn && Rectangle::Of(*_removeButton).ContainsScreenPoint(Mouse::Position(), camera.Get());
}

void QuestEntry::HideRemoveBtn() {
    _removeButton->Object().SetActive(false);
}

void QuestEntry::RestoreRemoveBtnVisibility() {
    _removeButton->Object().SetActive(_showRemoveBtn);
}

void QuestEntry::AskToRemove() {
    // The entry may show another quest by the time the player has answered, and may be hidden before the backend has.
    auto skip = [this, hash = TypeNameHash()] { WinManager::Instance()->StartRoutine(Skip(hash, this)); };
    Notices::Ask({.TitleText = Localized("quests.dismiss.confirm.title"),
                  .TopBodyText = Localized("quests.dismiss.confirm.message"),
                  .ImageType = UIPopupWindow::GenericImageType::ReplaceQuest,
                  .AwaitsStillHands = true,
                  .ConfirmCallback = Bound(this, skip)});
}

Routine QuestEntry::Skip(int32_t questTypeHash, Ref<QuestEntry> entry) {
    std::optional<LoadingScreenRequest> waiting;
    waiting.emplace("QuestEntry", LoadingScreenOptions{.HasClearBg = true});
    Answer<HTTPUtils::BaseResult> answer;
    ServicesManager::Instance()->Quests->SkipQuest(questTypeHash, answer);
    co_await waiting->For(answer);
    waiting.reset();
    if (!answer.IsGiven())
        co_return;
    if (answer.Value().resultCode != ResultCode::Ok)
        Notices::InsistOnFailure("quests.dismiss.error.title", Localized("quests.dismiss.error.message"));
    else if (entry)
        entry->OnQuestSkipped();
}

// --- Gamepads ---

void QuestEntry::OnDeselect(UiEvent&) {
    if (SettingsManager::UseGamepad())
        OnGamepadDeselect(*this);
}

void QuestEntry::OnSubmit(UiEvent&) {
    if (SettingsManager::UseGamepad())
        OnGamepadSubmit(*this);
}

void QuestEntry::OnCancel(UiEvent&) {
    if (!SettingsManager::UseGamepad())
        return;
    if (_removeButton->IsUsable())
        AskToRemove();
    else
        OnGamepadCancel();
}

void QuestEntry::OnInspectChange(InspectEventData& event) {
    if (SettingsManager::UseGamepad())
        OnGamepadInspectChange(*this, event.IsInspecting);
}
