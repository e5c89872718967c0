#pragma once
#include <string>

// The texts that players write and others read. Input fields keep to these limits, in characters. The server applies
// them again, as a modified client may send anything.
struct PlayerText {
    static constexpr int NAME = 20;  // of a captain, a fleet, a ship or a bookmark
    static constexpr int ALLIANCE_NAME = 25;
    static constexpr int ALLIANCE_MOTD = 256;
    static constexpr int ALLIANCE_DESCRIPTION = 512;
    static constexpr int MAIL_SUBJECT = 45;
    static constexpr int MAIL_BODY = 250;

    // The characters allowed in captains' names, written as in TextField::allowed. Cyrillic letters that look like
    // Latin ones are left out, so that nobody passes for another captain.
    static constexpr const char* CAPTAIN_LETTERS =
        "A-Za-z0-9'_\\- бвгдёжзийклмнптфцчшщъьэюяыБГДЁЖЗИЙЛПУФЦЧШЩЪЬЭЮЯЫ"
        "äöüßÄÖÜàâæéèêëïîôœùûçÿÀÂÆÉÈÊËÏÎÔŒÛÙÇŸìòÒÙíóúñ¿¡ÁÍÓÚÑığşİĞŞåÅøØãõÃÕ";

    // Returns the text as a captain's name, without the blanks around it. Empty if the name has less than two
    // characters, or digits alone: such a name could be the key of another player.
    static std::string captainName(const std::string& text);
    // the text in one line, without the blanks around it
    static std::string name(const std::string& text, int most = NAME);
    static std::string lines(const std::string& text, int most);  // the text with its line ends
};
