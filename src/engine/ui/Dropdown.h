#pragma once

#include <string>
#include <vector>

#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"

class ScrollView;

// One choice of a list that opens on a press.
class Dropdown : public Selectable, public PointerClickHandler, public SubmitHandler, public CancelHandler {
    DESCRIBED(Dropdown, Selectable)

public:
    struct Option {
        DESCRIBED(Option)

        std::string Text;
        Asset<Sprite> Picture;
    };

    Event<int> OnValueChanged;

    const std::vector<Option>& Options() const { return _options; }
    // The index stays as it is, and nothing is reported. RefreshShownValue shows the change.
    void ClearOptions();
    void AddOptions(const std::vector<Option>& options);
    void AddOptions(const std::vector<std::string>& texts);
    void RefreshShownValue();

    int Value() const { return _value; }
    void SetValue(int index) { Change(index, true); }
    void SetValueSilently(int index) { Change(index, false); }

    bool IsOpen() const { return static_cast<bool>(_list); }
    void Open();
    void Close();

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnCancel(UiEvent& event) override;

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

private:
    void Change(int index, bool tells);
    void Choose(int index);

    std::vector<Option> _options;
    int _value = 0;
    Ref<Label> _caption;
    Ref<Image> _captionPicture;
    // The list, switched off. Below it stands one row with a toggle, a label `_rowText` and an image `_rowPicture`.
    Ref<::Rectangle> _template;
    Ref<Toggle> _row;

    Ref<SceneObject> _list;
    Ref<SceneObject> _backdrop;
};
