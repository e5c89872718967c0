#pragma once
#include <string>
#include <vector>

#include "base/BinaryInputStream.h"
#include "enum/server/ProtocolEnum.h"
#include "enum/server/ResponseEnum.h"
#include "model/prototype/Resources.h"
#include "service/server/IResponse.h"
#include "service/server/Message.h"
#include "service/server/incoming/data/BattleRecords.h"
#include "service/server/incoming/data/SectorRecords.h"

template <int HEADER>
using BattleResponse = Message<ITickedResponse, ProtocolEnum::BATTLE_CLIENT, HEADER>;

// A battle's complete state, or its changes. The content is decoded by BattleData when the message's tick has come.
struct BattleDataResponse : BattleResponse<ResponseEnum::BATTLE_BASELINE> {
    BinaryInputStream input;

    void fields(Fields& f) override;
    bool isBaseline() const override { return header == ResponseEnum::BATTLE_BASELINE; }
    bool addTick() const override { return true; }
};

struct BattleDebugLinesResponse : BattleResponse<ResponseEnum::BATTLE_DEBUG_LINES> {
    std::vector<std::shared_ptr<DebugLineData>> debugLines;
    std::vector<std::shared_ptr<RemovedObjectData>> removedLines;  // "DebugLine" and the line's id

    void fields(Fields& f) override;
};

// Takes effect after all updates that arrived before it.
struct BattleHasEndedResponse : BattleResponse<ResponseEnum::BATTLE_HAS_ENDED> {
    std::string battleKey;
    std::vector<std::string> victors;  // player ids
    Resources loot;                    // its credits are a bounty
    std::string blueprintReward;
    bool cargoFull = false;

    void fields(Fields& f) override;
    bool addTick() const override { return true; }
};
