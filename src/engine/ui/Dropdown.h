#pragma once

#include <string>
#include <vector>

#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"

class DropdownRow;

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

    // True until the closing list is out of sight.
    bool IsOpen() const { return static_cast<bool>(_list); }
    void Open();
    void Close();

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnCancel(UiEvent& event) override;

protected:
    void Created() override;
    void Disabled() override;
    void LateFrame() override;

private:
    void Change(int index, bool tells);
    std::vector<Ref<DropdownRow>> MakeRows(const SceneObject& list);
    static void FitToRows(::Rectangle& list);
    void KeepInside(const ::Rectangle& canvas, ::Rectangle& list) const;
    Routine FadeOut();

    std::vector<Option> _options;
    int _value = 0;
    Ref<Label> _caption;
    Ref<Image> _captionPicture;
    // What opens, switched off and as large as it may become. It holds one DropdownRow, of which there will be one for
    // each option.
    Ref<::Rectangle> _template;

    Ref<SceneObject> _list;
    // Takes the next press anywhere else.
    Ref<SceneObject> _backdrop;
};
