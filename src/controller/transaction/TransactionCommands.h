#pragma once

class Context;
class TransactionEvent;

// What the answers to transactions bring about. Each answer tells a state: it is saved, its time is running, and at its
// end it is done, cancelled or refused.

struct StarbaseNegotiateContractCommand {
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
