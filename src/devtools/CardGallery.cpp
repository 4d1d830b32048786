/*
 * Sets out a grid of card models from a list of exhibits. `LayOut` first waits for the assets,
 * texts and shared art and sets up the configuration, since `Show` looks its card up there and
 * takes the model from the factory. It then starts one `Show` for each exhibit, and these run side
 * by side.
 */
#include "devtools/CardGallery.h"

#include "cards/Card3D.h"
#include "cards/effects/FXFactory.h"
#include "cards/face/SharedCardArt.h"
#include "config/GameManager.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(CardExhibit, Card, Template, Layout, Back, IsPremium, IsGrey, Damage, Statuses, Glow);
DESCRIBE(CardGallery, _columns, _exhibits);

Routine CardGallery::LayOut() {
    co_await WaitUntil([] { return AssetCatalog::PreLoadComplete() && !LocalizationManager::IsLoading(); });
    GameManager::Instance().InitializeForSim();
    co_await FXFactory::Instance()->Initialize();
    co_await WaitUntil([] { return !SharedCardArt::Instance().IsLoading(); });

    constexpr Vector2 Spacing{5, 6.9f};
    // Whole division, so `_columns` must not be 0. With 6 columns, 8 exhibits give a last row of
    // 1.
    int lastRow = (int(_exhibits.size()) - 1) / _columns;
    for (int i = 0; i < std::ssize(_exhibits); i++) {
        // Centres the grid on this object: of 6 columns the first lies at -2.5, which the spacing
        // makes -12.5. Of 2 rows the first lies at 0.5, which becomes 3.45.
        Vector2 cell{float(i % _columns) - float(_columns - 1) / 2, float(lastRow) / 2 - float(i / _columns)};
        StartRoutine(Show(_exhibits[i], {cell.x * Spacing.x, 0, cell.y * Spacing.y}));
    }
}

// Takes its exhibit by value, because the routine still reads the statuses after its wait.
Routine CardGallery::Show(CardExhibit exhibit, Vector3 place) {
    const GameConfiguration& content = *GameManager::Instance().Config;
    auto model = Make<ClientCard>(content.FindCardByUniqueName(exhibit.Card));
    model->Premium = exhibit.IsPremium;
    model->CurrentHealth -= exhibit.Damage;

    Ref<Card3D> card = FXFactory::Instance()->GetCardInstance(exhibit.Template, &Object())->GetComponent<Card3D>();
    card->Object().SetLayerOfTree(Object().Layer());
    card->Transform().SetLocalPosition(place);
    card->SetLayoutStyle(exhibit.Layout);
    card->Transform().SetLocalEulerAngles({0, 0, card->IsFlipped() ? 180.f : 0.f});
    card->SetCardBackData(content.CardSharedGraphics->FindCardBackData(exhibit.Back));
    card->ToggleFrontGreyscale(exhibit.IsGrey);
    card->ToggleGlowType(exhibit.Glow, true);
    card->SetCardAndRefreshVisuals(model, nullptr);
    // A card that is in no zone clears its statuses in its first frame.
    co_await WaitSeconds(0.2f);
    for (CardVisualStatusType status : exhibit.Statuses)
        card->SetStatusState(status, true);
}
