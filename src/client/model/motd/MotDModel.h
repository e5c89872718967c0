#pragma once
#include <algorithm>

#include "base/Signal.h"
#include "model/Model.h"
#include "service/server/incoming/StarbaseResponses.h"

// A message of the day. Its text is markup written by the game's makers.
struct MotDVO {
    std::string key;
    std::string imageURL;  // below "assets/"
    std::string title;
    std::string subtitle;
    std::string message;
    double dateSent = 0;  // milliseconds since 1970
    bool isRead = false;
};

class MotDModel : public Model {
public:
    using Messages = std::vector<std::shared_ptr<MotDVO>>;

    const Messages& motd() const { return _messages; }
    bool hasMessage() const { return !_messages.empty(); }

    // The server sends all messages at each login, and single ones again when they change. A known message that comes
    // again without title and text is removed; one that comes again unchanged stays read. An unknown one without any
    // content is ignored: the server also withdraws messages that only an earlier client of the player has shown.
    void addMessages(const StarbaseMotdListResponse& response) {
        const bool had = hasMessage();
        for (const auto& data : response.motds) {
            MotDVO message{data->key,  data->imageURL,  data->title, data->subtitle,
                           data->text, data->startTime, data->isRead};
            auto known = std::ranges::find(_messages, data->key, &MotDVO::key);
            if (known == _messages.end()) {
                const bool isEmpty = data->title.empty() && data->text.empty() && data->imageURL.empty();
                if (!isEmpty) _messages.push_back(std::make_shared<MotDVO>(message));
            } else {
                const MotDVO& before = **known;
                const bool falls = !before.title.empty() && data->title.empty() && data->text.empty();
                message.isRead |= before.isRead && before.title == message.title && before.message == message.message;
                **known = message;
                if (falls) _messages.erase(known);
            }
        }
        if (had || hasMessage()) newMessage.dispatch(_messages);
    }
    Signal<const Messages&> newMessage;

private:
    Messages _messages;
};
