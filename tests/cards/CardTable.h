#pragma once

#include <gtest/gtest.h>

#include "cards/Card3D.h"
#include "cards/effects/FXFactory.h"
#include "config/GameManager.h"
#include "tests/support/app/TestGame.h"

// The running client with a table of its own, far from the menu, on which real cards lie in rows.
class CardTable : public TestGame {
public:
    explicit CardTable(int columns = 6, int rows = 2) : _columns(columns), _rows(rows) {
        Ref<SceneObject> eye = SceneObject::Make("TableCamera");
        eye->Transform().SetPosition(Middle + Vector3(0, 50, 0));
        eye->Transform().SetEulerAngles({90, 0, 0});
        Eye = eye->AddComponent<Camera>();
        Eye->SetOrthographic(true);
        Eye->SetOrthographicSize(Spacing.y * float(rows) / 2);
        Eye->SetOrder(100);  // over the cameras of the menu
        Eye->SetBackground({0.16f, 0.17f, 0.15f});
    }

    static Ptr<ClientCard> Model(std::string_view name, GameZoneName zone = GameZoneName::Hand) {
        auto card = Make<ClientCard>(GameManager::Instance().Config->FindCardByUniqueName(name));
        card->GameZoneName = zone;
        return card;
    }

    // On the next free place. Cards for which there is none lie out of sight, below the last row.
    Ref<Card3D> Lay(const Ptr<ClientCard>& model, CardVisualLayoutType layout = CardVisualLayoutType::Default,
                    CardPrefabType type = CardPrefabType::Default) {
        Ref<Card3D> card = FXFactory::Instance()->GetCardInstance(type, nullptr)->GetComponent<Card3D>();
        Vector2 place = {float(_laid % _columns) - float(_columns - 1) / 2,
                         float(_rows - 1) / 2 - float(_laid / _columns)};
        _laid++;
        card->Transform().SetPosition(Middle + Vector3(place.x * Spacing.x, 0, place.y * Spacing.y));
        card->SetFacingCamera(Eye);
        card->SetLayoutStyle(layout);
        Bind(card, model);
        return card;
    }

    Ref<Card3D> LayInLane(const Ptr<ClientCard>& model) {
        model->GameZoneName = GameZoneName::CreatureBoard;
        return Lay(model, CardVisualLayoutType::Board);
    }

    void Bind(const Ref<Card3D>& card, const Ptr<ClientCard>& model) {
        card->SetCardAndRefreshVisuals(model, nullptr);
        EXPECT_TRUE(Until([&] { return !card->IsCardArtLoading(); }));
        Run(0.3);
    }

    // "-" for an element that does not show.
    static std::string Read(const Ref<Card3D>& card, CardVisualElement element) {
        const Ref<Label>& text = card->CardUI->FindCardVisualElement(element)->Text;
        return text->Object().IsActive() ? text->Text() : "-";
    }

    Ref<Camera> Eye;

private:
    static constexpr Vector3 Middle{1000, 0, 0};
    static constexpr Vector2 Spacing{4.85f, 7};

    int _columns, _rows;
    int _laid = 0;
};
