/*
 * Connects the landing window to the rest of the menu: its events lead to the deck editor or the
 * shop, and refreshed packages update it.
 */
#include "store/packs/CollectionLandingState.h"

#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "store/packs/CollectionLandingWin.h"
#include "store/shop/ShopRoutes.h"
#include "ui/PubSubHandlerLifecycleHandler.h"

DESCRIBE(CollectionLandingState) {}

void CollectionLandingState::Created() {
    WindowState::Created();
    auto refresh = [this](auto&&...) {
        // The message can arrive before the window has loaded or while another state is current;
        // it is dropped then, and the window updates itself on loading.
        if (IsCurrent() && _landingWin)
            _landingWin->UpdateUi();
    };
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler("packages_refresh",
                                                                                   Bound(this, refresh));
}

void CollectionLandingState::HandleOnWindowLoaded(SceneObject& window) {
    _landingWin = window.GetComponent<CollectionLandingWin>();
    window.GetComponent<MainMenuNavChangeAnimator>()->DoShow(SlideDirection::NONE);
    _landingWin->OnCardCollection.Add(this, [this] { ChangeState("DeckEditorState"); });
    _landingWin->OnPackOpen.Add(&ShopRoutes::HandleOnPackOpen);
    _landingWin->UpdateUi();
}
