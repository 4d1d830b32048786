#pragma once

#include <bitset>

// How far a tutorial of several stages has come. It is stored nowhere: one that was left begins anew.
template <class StageType, bool CanSkipFirstStage = false>
class TutorialProgress {
public:
    bool IsStageComplete(StageType stage) const { return _stageProgress[size_t(stage)]; }
    bool ArePreviousStagesComplete(StageType stage) const {
        for (size_t earlier = CanSkipFirstStage ? 1 : 0; earlier < size_t(stage); earlier++) {
            if (!_stageProgress[earlier])
                return false;
        }
        return true;
    }
    bool IsComplete() const { return ArePreviousStagesComplete(StageType::Count); }

    // False, and nothing changes, when the stage is done already or its turn has not come.
    bool OnStageAction(StageType stage) {
        if (IsStageComplete(stage) || !ArePreviousStagesComplete(stage))
            return false;
        _stageProgress.set(size_t(stage));
        return true;
    }
    // The stage has to be done again, and so have all that follow it.
    void SetBack(StageType stage) {
        for (size_t undone = size_t(stage); undone < size_t(StageType::Count); undone++)
            _stageProgress.reset(undone);
    }
    void Reset() { _stageProgress.reset(); }
    void SkipAll() { _stageProgress.set(); }

private:
    std::bitset<size_t(StageType::Count)> _stageProgress;
};

enum class ShopStage { EnterShopState, SelectIndividualPacks, PurchaseIndividualPack, Count };
enum class PackOpenStage { EnterPackOpenState, GrabUnopenedPack, OpenPack, RevealPackContents, Count };
enum class NoviceStage {
    SeeCollection,
    ActivateDeckEditor,
    AddCardToDeck,
    RemoveCardFromDeck,
    FinishEditingDeck,
    Count
};
enum class AdvancedStage {
    ActivateNewDeckBuilder,
    AddFirstCardToDeck,
    AddSecondCardToDeck,
    AddThirdCardToDeck,
    MinimumCardCountInDeck,
    Count
};

using ShopTutorialProgress = TutorialProgress<ShopStage>;
using PackOpenTutorialProgress = TutorialProgress<PackOpenStage>;
using DeckBuilderNoviceTutorialProgress = TutorialProgress<NoviceStage, true>;
using DeckBuilderAdvancedTutorialProgress = TutorialProgress<AdvancedStage>;
