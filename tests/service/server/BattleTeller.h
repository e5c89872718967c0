#pragma once
#include "service/server/incoming/BattleResponses.h"
#include "service/server/incoming/data/BattleData.h"

// Writes messages as a battle server does. The cache of texts is kept from message to message.
struct BattleTeller {
    StringInputCache texts;
    std::shared_ptr<BattleDataResponse> response;
    int tick = 100;

    Fields begin() {
        response = make<BattleDataResponse>();
        response->header = ResponseEnum::BATTLE_UPDATE;
        response->tick = ++tick;
        response->input.setStringInputCache(&texts);
        return Fields::writing(response->input);
    }
    static void operations(Fields& f, std::initializer_list<int> operations) {
        for (int operation : operations) f.i8(operation);
    }
    // Completes the message, and returns it as the client reads it.
    std::shared_ptr<BattleDataResponse> end(Fields& f) {
        f.unused(Fields::I32);
        BinaryInputStream frame;
        Fields out = Fields::writing(frame);
        response->fields(out);
        auto got = make<BattleDataResponse>();
        got->header = response->header;
        frame.sequenceToken = BinaryInputStream::FIRST_TOKEN;
        Fields in = Fields::reading(frame);
        got->fields(in);
        return got;
    }
    std::shared_ptr<BattleDataResponse> baseline(BattleData& state) {
        Fields f = begin();
        response->header = ResponseEnum::BATTLE_BASELINE;
        f.cacheBaseline();
        operations(f, {ReplicableOpEnum::Copy});
        state.fields(f);
        operations(f, {-1});
        return end(f);
    }
};
