#pragma once

class Context;
class TransactionEvent;

// What the answers to transactions bring about. Each answer tells a state: it is saved, its time is running, and at its
// end it is done, cancelled or refused. What the client has done ahead of the server is taken back then.

struct StarbaseBuildingBuildCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseBuildingMoveCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseBuildingRecycleCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseBuildingUpgradeCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseRefitBuildingCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseRepairBaseCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseResearchCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseBuildShipCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseRefitShipCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseRepairFleetCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseRecallFleetCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseRecycleShipCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseUpdateFleetCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseNegotiateContractCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseCancelContractCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

// Resources, and all else that is not a buff.
struct StarbaseBuyItemCommand {
    Context& context;
    void execute(TransactionEvent& event);
};

struct StarbaseBuyStoreItemCommand {
    Context& context;
    void execute(TransactionEvent& event);
};
