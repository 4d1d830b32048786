/*
 * Cuts a text into blocks, measures one label for each, and then keeps only the labels near the
 * visible part active. SetText runs LayOut, which adds the blocks one after another and at last
 * starts ShowVisibleBlocks, a loop that goes on until it is stopped. Both work on the same pool of
 * blocks, so the older routine has to stop before the pool is emptied and filled again.
 */
#include "ui/display/LongScroll.h"

#include <algorithm>

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "ui/display/TextBlocks.h"
#include "ui/windows/WindowUtils.h"

DESCRIBE(LongScroll, _scrollRect, _lblPoolParent, _lblTempate);

void LongScroll::Created() {
    _canvasGroup = Object().AddComponent<CanvasGroup>();
    _lblTempate->Object().SetParent(&Object(), Placement::KeepLocal);
    _lblTempate->Object().SetActive(false);
}

// Forgetting the text matters as much as removing the labels: otherwise SetText would take the
// same text for one already shown and leave the view empty.
void LongScroll::Disabled() {
    _longText.clear();
    RemoveLabels();
}

void LongScroll::RemoveLabels() {
    _lblPool.clear();
    // It is gone already when the whole view is destroyed.
    if (_lblPoolParent)
        WindowUtils::RemoveChildren(_lblPoolParent->Object());
}

// --- Layout ---

Routine LongScroll::SetText(std::string longText) {
    if (longText == _longText)
        co_return;
    // Two layouts at once would mix their blocks in one pool.
    _layingOut.Stop();
    _layingOut = StartRoutine(LayOut(std::move(longText)));
    co_await _layingOut;
}

Routine LongScroll::LayOut(std::string longText) {
    _showing.Stop();
    _canvasGroup->SetAlpha(0);
    RemoveLabels();
    // AddBlock takes the height reached so far as the place of the next block, so the count must
    // begin at zero.
    _lblPoolParent->SetSize(Axis::Vertical, 0);
    _longText = std::move(longText);
    for (std::string& block : TextBlocks::Split(_longText, _lblPoolParent->Width()))
        co_await AddBlock(std::move(block));
    _canvasGroup->SetAlpha(1);
    _showing = StartRoutine(ShowVisibleBlocks());
}

Routine LongScroll::AddBlock(std::string text) {
    Ref<Label> label = SceneObject::Copy(_lblTempate->Object(), &_lblPoolParent->Object())->GetComponent<Label>();
    label->SetText(text);
    label->SetColour(Colour::White);
    label->Object().SetActive(true);
    // The label has to stay active and filled until the frame ends, because its height is read
    // after that.
    co_await EndOfFrame();

    // With 300 reached so far, a block 120 high is placed 300 below the top, and the parent grows
    // to 420.
    float inset = _lblPoolParent->Height(), height = label->Rectangle().Height();
    label->Rectangle().SetInsetAndSize(RectangleEdge::Top, inset, height);
    _lblPoolParent->SetSize(Axis::Vertical, inset + height);
    // The measured height stays in the rectangle, so the emptied label still holds its place.
    label->SetText("");
    label->Object().SetActive(false);
    _lblPool.push_back({.Label = label, .Text = std::move(text)});
}

// --- What is seen ---

void LongScroll::MeasureBlocks() {
    float total = std::max(_lblPoolParent->Height(), 1.f), start = 0;
    for (Block& block : _lblPool) {
        block.Start = start;
        start += block.Label->Rectangle().Height() / total;
        block.End = start;
    }
    // Adding up rounded shares may miss 1 by a little. The last block is made to reach the very
    // end.
    if (_lblPool.size() > 1)
        _lblPool.back().End = 1;
}

Routine LongScroll::ShowVisibleBlocks() {
    _scrollRect->SetVerticalPosition(1);
    MeasureBlocks();
    while (true) {
        float place = 1 - std::clamp(_scrollRect->VerticalPosition(), 0.f, 1.f);
        float reach = _scrollRect->Viewport().Height() / std::max(_lblPoolParent->Height(), 1.f);
        for (const Block& block : _lblPool) {
            // Blocks within one viewport height above or below the place are shown. With a
            // viewport of 500 in a total of 5000 the reach is 0.1, so at place 0.5 all blocks that
            // overlap 0.4 to 0.6 are filled.
            bool isVisible = block.Start < place + reach && block.End > place - reach;
            // Only a change of state touches a label, so a view at rest sets no text.
            if (!block.Label || block.Label->Object().IsActiveSelf() == isVisible)
                continue;
            block.Label->SetText(isVisible ? block.Text : "");
            block.Label->Object().SetActive(isVisible);
        }
        co_await NextFrame();
    }
}
