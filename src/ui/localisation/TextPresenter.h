#pragma once

#include <string>

// Shows texts in a way of its own on the label of its object, for example with pictures of buttons in place of tags.
class ITextPresenter {
public:
    virtual ~ITextPresenter() = default;
    virtual void SetText(const std::string& text) = 0;
};
