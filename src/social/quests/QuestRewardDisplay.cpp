/*
 * Finds the one thing that a quest pays, shows its icon and amount, and later plays the counting
 * of it. Show stores what FindPayment has found, and PlayCompletion works from that alone. What
 * the player owns is therefore read in Show, which has to come after the claim if a completion is
 * to follow.
 */
#include "social/quests/QuestRewardDisplay.h"

#include "audio/AudioPlaybackManager.h"
#include "base/MurmurHash3.h"
#include "base/Text.h"
#include "config/modes/Goods.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "services/features/shop/Packages.h"
#include "social/quests/QuestEntryCompletionWidget.h"

DESCRIBE(QuestRewardDisplay, _rewardLevelText, _rewardGoldImage, _rewardGemImage, _rewardPackImage,
         _rewardCardBackImage, _goldCompletionWidget, _gemsCompletionWidget, _packsCompletionWidget,
         _cardBackCompletionWidget, _sharedCompletionElements);

namespace {

constexpr const char* CompleteQuestSfxName_ = "ui_questreward_gem";
constexpr const char* CompleteQuestPacksSfxName_ = "globalui_experience_gained";
// The quests that pay a card back (CB), by their unique names. The quest service reports no amount for them.
constexpr const char* Karsith_CB_Quest = "Orlam_3";
constexpr const char* Umbrath_CB_Quest = "GrendakIntro_2";

std::string InventoryIcon(const std::string& name) {
    return "AppBase/UI/Sprites/Core/InventoryIcons/" + name;
}

// The set's name need only occur somewhere in the type, in any case: the type "Alpha_Pack" and the
// filter "Alpha" give "pack-alpha-sm". The first matching set with packs wins, and a type without
// a match gets the core picture.
std::string PackIcon(const std::string& cardPackType) {
    const std::string type = Text::ToLower(cardPackType);
    for (const CardSetGoods& set : CardSetGoods::All()) {
        if (const std::string name = Text::ToLower(set.Filter); set.HasPacks() && type.find(name) != std::string::npos)
            return InventoryIcon("pack-" + name + "-sm");
    }
    return InventoryIcon("pack-core-sm");
}

// Empty for a quest that pays no card back.
std::string CardBackIcon(int32_t questTypeHash) {
    if (questTypeHash == MurmurHash3::Hash(Karsith_CB_Quest))
        return InventoryIcon("cardback-karsith-sm");
    if (questTypeHash == MurmurHash3::Hash(Umbrath_CB_Quest))
        return InventoryIcon("cardback-umbrath-sm");
    return {};
}

}  // namespace

void QuestRewardDisplay::Show(const QuestReward& reward, int32_t questTypeHash) {
    Reset();
    _payment = FindPayment(reward, questTypeHash);
    if (!_payment.Picture.empty())
        _rewardIcon.Show(_payment.Icon, _payment.Picture);
    // When the quest pays nothing that is known here, the icon is null and all four images are
    // hidden.
    for (const Ref<Image>& image : {_rewardGoldImage, _rewardGemImage, _rewardPackImage, _rewardCardBackImage})
        image->Object().SetActive(image == _payment.Icon);
    _rewardLevelText->SetText(std::to_string(_payment.Count));
    // A card back comes with a count of 0, so its icon stands without a number.
    _rewardLevelText->Object().SetActive(_payment.Count > 0);
}

// Takes back what an earlier completion has left on the display, since it can be filled again for
// another quest.
void QuestRewardDisplay::Reset() {
    for (const auto& widget :
         {_goldCompletionWidget, _gemsCompletionWidget, _packsCompletionWidget, _cardBackCompletionWidget}) {
        if (widget)
            widget->ResetUi();
    }
    for (const Ref<SceneObject>& element : _sharedCompletionElements)
        element->SetActive(false);
}

// The order decides when several amounts are set: 50 gold and 1 pack show as 50 gold. The card
// back comes last, as it is known by the quest's hash and not by an amount.
QuestRewardDisplay::Payment QuestRewardDisplay::FindPayment(const QuestReward& reward, int32_t questTypeHash) const {
    const ServicesManager& services = *ServicesManager::Instance();
    const ProfileStruct& profile = services.Profile->ProfileDescription();
    if (reward.numGold > 0)
        return {_rewardGoldImage, _goldCompletionWidget, reward.numGold, profile.gold};
    if (reward.numGems > 0)
        return {_rewardGemImage, _gemsCompletionWidget, reward.numGems, profile.gems};
    if (reward.numCardPacks > 0)
        return {_rewardPackImage, _packsCompletionWidget, reward.numCardPacks,
                services.Packages->TotalPackagesRemaining(), PackIcon(reward.cardPackType)};
    if (const std::string cardBack = CardBackIcon(questTypeHash); !cardBack.empty())
        return {_rewardCardBackImage, _cardBackCompletionWidget, 0, 0, cardBack};
    return {};
}

void QuestRewardDisplay::PlayCompletion() {
    // Covers both a quest without a known reward and a reward whose widget is missing.
    if (!_payment.Counter)
        return;
    // Gold and gems keep the picture of their image, while packs and card backs come with a path,
    // so an empty path tells money apart.
    const bool isMoney = _payment.Picture.empty();
    if (!isMoney)
        _flyInIcon.Show(_payment.Counter->FlyInRewardImage, _payment.Picture);
    AudioPlaybackManager::PlayFxSfxAudio(isMoney ? CompleteQuestSfxName_ : CompleteQuestPacksSfxName_, 0);
    _payment.Counter->PlayAnimation(_rewardLevelText, _payment.Count, _payment.Owned, _sharedCompletionElements);
}
