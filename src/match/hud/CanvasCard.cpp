/*
 * Makes a default card under the holder, puts its whole tree on the UI layer, turns it to the
 * board's input camera and does without animator, collider and shadows.
 */
#include "match/hud/CanvasCard.h"

#include "cards/Card3D.h"
#include "cards/effects/FXFactory.h"
#include "engine/draw/Layers.h"
#include "match/board/BoardState.h"

Ref<Card3D> MakeCanvasCard(SceneObject& holder, const BoardState& board) {
    Ref<SceneObject> object = FXFactory::Instance()->GetCardInstance(CardPrefabType::Default, &holder);
    if (!object)
        return nullptr;
    object->SetLayerOfTree(Layers::UI);
    Ref<Card3D> card = object->GetComponent<Card3D>();
    card->SetFacingCamera(board.OrthoInputCamera);
    card->UpdateCardDragSettings({.UseAnimator = false, .UseCollider = false, .UseShadows = false});
    return card;
}
