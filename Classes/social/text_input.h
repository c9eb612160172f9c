#pragma once

#include "widgets/window.h"

#include <string>
#include <vector>

// What is typed; decides the length and the keyboard.
enum TextInputMode : int {
    INPUT_CODE = 0,    // 10 characters of an invitation code
    INPUT_NAME = 1,    // 8 characters
    INPUT_NUMBER = 2,  // 4 digits
    INPUT_COMMENT = 3, // 30 characters
};

// A line to type, its keyboard open at once. pop_end gets the text when the player is done.
class socialInputDialog : public gamePopup<std::string>
{
public:
    socialInputDialog(const std::string& title, const std::string& text, TextInputMode mode);
    static engine::Ref<socialInputDialog> create(const std::string& title, const std::string& text,
                                                 TextInputMode mode)
    {
        return engine::make<socialInputDialog>(title, text, mode);
    }

    void update(float) override; // the frame after the return key

private:
    std::string m_text;
};

// A column of buttons, one for each choice. pop_end gets the text of the one pressed.
class socialAlert : public gamePopup<std::string>
{
public:
    explicit socialAlert(const std::vector<std::string>& choices);
    static engine::Ref<socialAlert> create(const std::vector<std::string>& choices)
    {
        return engine::make<socialAlert>(choices);
    }

    void update(float) override; // without a choice it closes at once
};
