#pragma once

#include "devtools/ToolControls.h"
#include "devtools/panel/BackendTestPanel.h"
#include "engine/Bound.h"
#include "services/core/ServicesManager.h"

// Each tab keeps what the tester has typed and chosen. All else is read from the services in every frame, and copied
// where a button beside an entry may change the list.
namespace PanelTabs {

using namespace ToolControls;

template <class Service>
void RefreshButton(std::string_view text, const Ref<Service>& service, float width = 200) {
    if (Gui::Button(text, Wide(width)))
        service->Refresh();
}

// For tabs that use the panel, or wait for answers. An answer that comes after the panel's end is dropped.
class PanelTab {
public:
    explicit PanelTab(BackendTestPanel& panel) : _panel(panel) {}

protected:
    template <class Callable>
    auto Answered(Callable callable) const {
        return Bound(&_panel, std::move(callable));
    }

    BackendTestPanel& _panel;
};

}  // namespace PanelTabs
