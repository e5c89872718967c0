#pragma once
#include <initializer_list>

#include "enum/server/StarbaseTransactionStateEnum.h"
#include "model/prototype/PrototypeVO.h"
#include "tests/controller/Proxy.h"
#include "tests/ui/Player.h"

// A player with laboratories, and with a connection whose server side the test plays.
struct Governor : Proxy, Player {
    Governor();

    using Hand::press;
    void press(const std::string& text);  // clicks on a text, then calls settle()
    void lookAt(const PrototypePtr& item);
    void answer(const ITransactionRequest& request, const std::string& id,
                std::initializer_list<StarbaseTransactionStateEnum> states);
    std::size_t windows() const { return ViewController::instance().currentViews().size(); }
    PrototypeVOPtr researchOf(const char* name);
};
