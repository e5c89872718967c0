/*
 * Collects what a mission's dialogue shows in separate queues, one for each kind of content. The
 * add methods append at the back and the reading methods take from the front, so pages come out in
 * the order in which they were added. The queues don't know of each other: whoever fills them must
 * keep texts, sounds and pictures in step.
 */
#pragma once
#include <deque>
#include <string>

#include "base/Object.h"
#include "model/prototype/Resources.h"

// The pages of a mission's dialogue, and its rewards. Each read removes an entry; an empty one is returned when none is
// left.
class MissionInfoVO : public Object {
public:
    std::string missionID;
    Resources reward;
    unsigned palladiumCurrencyReward = 0;
    bool blueprintReward = false;
    int currentProgress = 0;
    int progressRequired = 0;

    void addDialog(const std::string& text) { _dialogs.push_back(text); }
    void addSound(const std::string& name) { _sounds.push_back(name); }
    void addObjective(const std::string& text) { _objectives.push_back(text); }
    void addImages(const std::string& small, const std::string& medium, const std::string& large) {
        _images.push_back({small, medium, large});
    }
    // There is one colour for all titles, not one for each: the latest call decides, and a call
    // without a colour sets it back to white.
    void addTitle(const std::string& title, unsigned color = 0xFFFFFF) {
        _titles.push_back(title);
        _titleColor = color;
    }

    // Ask this before reading, as an empty string from dialog() may also be an entry that was
    // added empty. The same holds for the other queues.
    bool hasDialog() const { return !_dialogs.empty(); }
    bool hasSound() const { return !_sounds.empty(); }
    bool hasImage() const { return !_images.empty(); }
    bool hasObjectives() const { return !_objectives.empty(); }
    bool hasTitle() const { return !_titles.empty(); }

    std::string dialog() { return take(_dialogs); }
    std::string sound() { return take(_sounds); }
    std::string npcTitle() { return take(_titles); }
    std::string objective() { return take(_objectives); }
    // Unlike the titles, the colour isn't used up by reading.
    unsigned titleColor() const { return _titleColor; }

    // The same portrait in three sizes. Reading one of them removes all three.
    std::string smallImage() { return take(_images).small; }
    std::string mediumImage() { return take(_images).medium; }
    std::string largeImage() { return take(_images).large; }

private:
    struct Images {
        std::string small;
        std::string medium;
        std::string large;
    };
    template <class T>
    static T take(std::deque<T>& queue) {
        // front() on an empty deque is undefined behaviour. For pictures the result is a set of
        // three empty names.
        if (queue.empty()) return {};
        T first = std::move(queue.front());
        queue.pop_front();
        return first;
    }

    std::deque<std::string> _dialogs;
    std::deque<std::string> _sounds;
    std::deque<std::string> _objectives;
    std::deque<std::string> _titles;
    std::deque<Images> _images;
    unsigned _titleColor = 0xFFFFFF;
};
