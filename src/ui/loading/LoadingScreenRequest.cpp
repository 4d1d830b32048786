/*
 * Ties an entry in the manager's map to the life of an object: the constructor adds it, the
 * destructor takes it out. Where there is no loading window, _screen stays null and the other
 * methods do nothing.
 */
#include "ui/loading/LoadingScreenRequest.h"

#include <utility>

#include "base/Format.h"
#include "engine/Answer.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingWin.h"

LoadingScreenRequest::LoadingScreenRequest(const std::string& requester, const LoadingScreenOptions& options)
    : _endsImmediately(options.EndsImmediately) {
    if (!LoadingScreenManager::IsLoadingWinAvailable())
        return;
    static int64_t requests = 0;
    // The number keeps two requests of one requester apart, as "Deck #1" and "Deck #2"; under a
    // shared name, the first to end would take the other's entry with it.
    _name = Format("{0} #{1}", requester, ++requests);
    _screen = LoadingScreenManager::Instance();
    _screen->SetLoadingWinActive(true, _name, options);
}

LoadingScreenRequest::~LoadingScreenRequest() {
    if (_screen && _screen->LoadingWin())
        _screen->SetLoadingWinActive(false, _name, {.IsImmediate = _endsImmediately});
}

void LoadingScreenRequest::UntilSceneEnds(const std::string& requester, const LoadingScreenOptions& options) {
    // The temporary dies at the end of this line. Without _screen its destructor leaves the entry
    // in the map.
    LoadingScreenRequest(requester, options)._screen = nullptr;
}

void LoadingScreenRequest::SetWayBack(std::function<void()> goBack) const {
    if (_screen)
        _screen->_loadRequests[_name].GoBack = std::move(goBack);
}

RoutineWait LoadingScreenRequest::For(const RoutineWait& awaited) const {
    Answer<> isLeft;
    SetWayBack(isLeft);
    // Both are captured by value, because the condition is still asked after this method has
    // returned.
    return WaitUntil([=] { return isLeft.IsGiven() || awaited.IsDone(); });
}

void LoadingScreenRequest::SetLabelText(const std::string& text) const {
    if (_screen)
        _screen->LoadingWin()->SetLabelText(text);
}

void LoadingScreenRequest::SetProgress(int current, int maximum) const {
    if (_screen)
        _screen->LoadingWin()->SetProgressBar(0, static_cast<float>(maximum), static_cast<float>(current));
}
