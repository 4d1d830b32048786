/*
 * Writes the texts and pictures of one quest onto a note. Show chooses them from the quest's Ui
 * data; portrait and banner each load through their own LatestPicture, except for one banner that
 * a routine loads as a material. Each way of setting the banner first ends the other, or a late
 * load could replace a newer banner.
 */
#include "social/quests/QuestNote.h"

#include "assets/AssetCatalog.h"
#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "config/modes/Quest.h"
#include "engine/ui/Image.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(QuestNote, _questImage, _bannerImage, _titleText, _gameText, _descriptionText);

namespace {

// The banner of new players' quests is drawn by a material instead of its picture.
constexpr const char* NPE_BannerImage = "NPQ-Banner";
constexpr const char* NPE_MaterialPath = "ContentPack008/Materials/UI/UI_Breadcrumb_Banner";

// When the content lacks a text, the label tells which one.
void ShowText(LocalizeScrivenTelvo& label, const LocalizedStringKey& key, const char* what, const Quest& quest) {
    if (key.RawKey.empty())
        label.SetLocalizedText(what + quest.ResourceId.UniqueName);
    else
        label.SetKey(key.RawKey);
}

}  // namespace

void QuestNote::Show(const Quest& quest, Options options) {
    const QuestUi& ui = quest.Ui;
    // All three must hold, so a complete quest without such a picture keeps the usual portrait of
    // its giver.
    const bool celebrates = options.IsComplete && options.IsExpanded && !ui.CompletionPortraitImage.empty();
    ShowPicture(_portrait, _questImage, celebrates ? ui.CompletionPortraitImage : ui.GiverPortraitImage);
    ShowBanner(ui.BannerImage);
    ShowText(*_titleText, ui.TitleText, "Title:", quest);
    ShowText(*_gameText, ui.GameText, "GameText:", quest);
    if (options.IsComplete)
        ShowText(*_descriptionText, ui.PostCompletion, "PostCompletion:", quest);
    else
        ShowText(*_descriptionText, ui.Description, "Description:", quest);
}

void QuestNote::ShowDescription(bool isShown) {
    _descriptionText->Object().SetActive(isShown);
}

void QuestNote::ShowUnknown(int32_t questTypeHash) {
    _gameText->SetLocalizedText(Format("Failed to find quest data with hash:{0}", questTypeHash));
}

void QuestNote::ShowPicture(LatestPicture& picture, const Ref<Image>& image, const std::string& path) {
    if (!path.empty())
        return picture.Show(image, path);
    // A load from an earlier quest may still be under way and would replace the placeholder when
    // it ends.
    picture.Stop();
    image->SetSprite(UIResourceManager::Instance()->invalidImageSprite);
    image->SetEnabled(true);
}

void QuestNote::ShowBanner(const std::string& name) {
    // Ends an earlier load of the material. It ends every routine of this component, so one added
    // for another purpose would stop here, too.
    StopAllRoutines();
    if (name.ends_with(NPE_BannerImage)) {
        _banner.Stop();
        // An image without a picture or material is a white area.
        if (!_bannerImage->Sprite() && _bannerImage->HasDefaultMaterial())
            _bannerImage->SetEnabled(false);
        StartRoutine(LoadBannerMaterial());
        return;
    }
    // A material left from an earlier quest would otherwise go on drawing this banner.
    _bannerImage->SetMaterial(nullptr);
    ShowPicture(_banner, _bannerImage, name);
}

Routine QuestNote::LoadBannerMaterial() {
    auto load = AssetCatalog::Instance()->LoadAssetFromPathAsync<Material>(NPE_MaterialPath);
    if (load)
        co_await load;
    Asset<Material> material = load ? load->GetAsset<Material>() : nullptr;
    if (!material) {
        Log::Error(Format("The quest banner {0} could not be loaded; the old one stays.", NPE_MaterialPath));
        co_return;
    }
    // The old banner is replaced only now, so it stays in view during the load and after a
    // failure.
    _bannerImage->SetMaterial(material);
    _bannerImage->SetSprite(nullptr);
    _bannerImage->SetEnabled(true);
}
