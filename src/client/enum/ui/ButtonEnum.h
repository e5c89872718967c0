/*
 * Names the skins and the states of buttons as text. A skin is only the beginning of a picture's
 * name, so one constant can stand for several pictures of the same button. Skins and states are
 * both plain character pointers, so the compiler accepts one in place of the other. The texts have
 * to agree with the names of the pictures, whatever the constants are called.
 */
#pragma once

struct ButtonEnum {
    // Skins: the first part of their pictures' names.
    static constexpr const char* ACCORDIAN_SUBITEM = "BtnAccordian";
    static constexpr const char* BLUE_A = "BtnBlueA";
    static constexpr const char* BUFF_COMMISSION = "BtnBuffPrivateersCommision";
    static constexpr const char* BUFF_MAP_SPEED = "BtnBuffMapSpeed";
    static constexpr const char* BUFF_RECLAMATION = "BtnBuffReclamationLicense";
    static constexpr const char* BUFF_REPAIR_SPEED = "BtnBuffRepairSpeed";
    static constexpr const char* BUFF_RESOURCE = "BtnBuffResource";
    static constexpr const char* BUFF_SHIELD = "BtnBuffShield";
    static constexpr const char* CHARACTER_FRAME = "CharacterFrame";
    static constexpr const char* ICON_FRAME = "BtnIconFrame";
    static constexpr const char* CHECKBOX = "BtnCheckBox";
    static constexpr const char* CHECKBOX_LARGE = "BtnLargeCheckBox";
    static constexpr const char* OFFER_CHEST = "BeginnersChest";
    static constexpr const char* CLOSE = "BtnClose";
    static constexpr const char* DROP_TAB = "BtnDropTab";
    // FRAME_GREY has the same text, so a comparison by content can't tell the two apart, and both
    // lead to the same pictures.
    static constexpr const char* GREY = "BtnGrey";
    static constexpr const char* GOLD_A = "BtnGoldA";
    // Unlike BLUE_A, GOLD_A and RED_A, this text doesn't end in "A".
    static constexpr const char* GREEN_A = "BtnGreen";
    // PanelEnum::HEADER shows how a skin grows into a picture's name: "HeaderRect" becomes
    // "HeaderRectUpBMD".
    static constexpr const char* HEADER = "HeaderRect";
    static constexpr const char* HEADER_NOTCHED = "HeaderNotched";
    static constexpr const char* ICON_ALLIANCE = "BtnIconAlliance";
    static constexpr const char* ICON_BATTLE_LOG = "BtnIconBattleLog";
    static constexpr const char* ICON_BOOKMARKS = "BtnIconBookmarks";
    static constexpr const char* ICON_CHAT_CHANNEL = "BtnIconChatChannel";
    static constexpr const char* ICON_FIND = "BtnIconFind";
    static constexpr const char* ICON_LEADERBOARD = "BtnIconLeaderboard";
    static constexpr const char* ICON_MAIL = "BtnIconMail";
    static constexpr const char* ICON_MAXIMIZE = "BtnIconMaximize";
    static constexpr const char* ICON_MINIMIZE = "BtnIconMinimize";
    static constexpr const char* ICON_MISSION = "BtnIconMission";
    static constexpr const char* ICON_SETTINGS = "BtnIconSettings";
    static constexpr const char* ICON_WARFRONT = "BtnIconWarfront";
    static constexpr const char* ICON_FULLSCREEN = "BtnIconFullscreen";
    static constexpr const char* PLUS = "IconPlus";
    static constexpr const char* RED_A = "BtnRedA";
    static constexpr const char* ICON_WINDOW_FULL = "BtnIconWindowFull";
    static constexpr const char* ICON_WINDOW_HALF = "BtnIconWindowHalf";
    static constexpr const char* ICON_WINDOW_MIN = "BtnIconWindowMin";
    // The text lacks the "Icon" that the other ICON_ buttons have after "Btn", so it can't be
    // built from the constant's name.
    static constexpr const char* ICON_IGNORE = "BtnIgnore";
    // The texts of the blue, green and red frames name a use rather than a colour: "BtnEmpty",
    // "BtnBuild" and "BtnRepair". Look here before searching for a picture by its colour.
    static constexpr const char* FRAME_BLUE = "BtnEmpty";
    static constexpr const char* FRAME_GREEN = "BtnBuild";
    static constexpr const char* FRAME_GREY = "BtnGrey";
    static constexpr const char* FRAME_RED = "BtnRepair";
    static constexpr const char* FRAME_GOLD = "BtnGold";
    static constexpr const char* SLIDER = "BtnSlider";
    static constexpr const char* BACK_ARROW = "BtnBackArrow";
    static constexpr const char* FORWARD_ARROW = "BtnForwardArrow";
    static constexpr const char* ICON_CHANCE = "BtnIconChance";
    static constexpr const char* FLEET = "BtnFleet";
    static constexpr const char* QUEUE = "BtnQueue";
    static constexpr const char* EDIT = "BtnEdit";
    static constexpr const char* FLEET_GOTO = "BtnGotoFleet";
    static constexpr const char* REPLY_ALL = "BtnAllianceMailReply";
    static constexpr const char* FAQ_UP_ARROW = "BtnFAQUpArrow";
    static constexpr const char* FAQ_DOWN_ARROW = "BtnFAQDownArrow";

    // States.
    static constexpr const char* STATE_NORMAL = "normal";
    // States are lower-case words, not parts of picture names as they stand: the header's picture
    // in PanelEnum has "Up" in its name, which is the text of no state.
    static constexpr const char* STATE_OVER = "over";
    static constexpr const char* STATE_DOWN = "down";
    static constexpr const char* STATE_SELECTED = "selected";
    static constexpr const char* STATE_DISABLED = "disabled";
};
