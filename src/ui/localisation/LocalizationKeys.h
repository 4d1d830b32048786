/*
 * Collects text keys as constants, so that a misspelt name fails to compile instead of failing at
 * the lookup. They are keys, not texts, and still have to be looked up in the current language.
 * For mechanics the key is worked out at run time.
 */
#pragma once

#include <string>

#include "config/cards/Keywords.h"

// Keys of texts that many windows share.
struct LocalizationKeys {
    // Each constant is a plain const char*, so == between two of them compares addresses; make a
    // std::string of one to compare the letters.
    static constexpr auto Common_ComingSoon = "common.comingsoon";
    static constexpr auto Common_Dialog_Accept = "common.dialog.accept";
    static constexpr auto Common_Dialog_Bulwark_Message = "common.dialog.bulwark.message";
    static constexpr auto Common_Dialog_Decline = "common.dialog.decline";
    static constexpr auto Common_Dialog_Next = "common.dialog.next";
    // The gamepad variants are keys of their own; whoever shows the text has to choose between the
    // two.
    static constexpr auto Common_Dialog_Next_Gamepad = "common.dialog.next.gamepad";
    static constexpr auto Common_Dialog_No = "common.dialog.no";
    static constexpr auto Common_Dialog_Play = "common.dialog.play";
    static constexpr auto Common_Dialog_Yes = "common.dialog.yes";
    static constexpr auto Common_Dialog_Cancel = "common.dialog.cancel";
    static constexpr auto Common_Dialog_Cancel_Gamepad = "common.dialog.cancel.gamepad";
    static constexpr auto Common_Dialog_Ok = "common.dialog.ok";
    static constexpr auto Common_Dialog_Ok_Gamepad = "common.dialog.ok.gamepad";
    // A separate key from Common_Dialog_Ok, so the two may carry different texts.
    static constexpr auto Common_Dialog_Okay = "common.dialog.okay";
    static constexpr auto Common_RateTheApp_Body = "common.ratetheapp.body";
    static constexpr auto Common_RateTheApp_Button_Later = "common.ratetheapp.button.later";
    static constexpr auto Common_RateTheApp_Button_NoThanks = "common.ratetheapp.button.nothanks";
    static constexpr auto Common_RateTheApp_Button_Rate = "common.ratetheapp.button.rate";
    static constexpr auto Common_RateTheApp_Header = "common.ratetheapp.header";
    static constexpr auto Options_Buttons_Retry = "options.buttons.retry";
    static constexpr auto Error_Generic_Title = "error.generic.title";
    static constexpr auto Error_Generic_CheckInternet = "error.generic.checkInternet";
    static constexpr auto Error_Generic_CheckServerStatus = "error.generic.checkServerStatus";
    static constexpr auto Error_Generic_DiskFull = "error.generic.diskFull";
    static constexpr auto Error_Generic_Restart = "error.generic.restart";
    static constexpr auto Error_Generic_TransactionFailed = "error.generic.transactionFailed";
    // Here and in the next constant the key doesn't follow the name, so don't derive one from the
    // other.
    static constexpr auto Error_Generic_Nso = "error.nso.generic";
    static constexpr auto Common_Additional_Text = "common.dialog.additional";

    // What the help beside a card says about a mechanic. Empty for one without help.
    static std::string GetMechanicTitle(UIGameMechanicTypes mechanic);
    // Not always the title's key with an ending: a mechanic with its own title has ".description"
    // in place of ".title".
    static std::string GetMechanicText(UIGameMechanicTypes mechanic);
};
