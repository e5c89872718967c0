#pragma once
#include "presenter/shared/IStorePresenter.h"
#include "ui/kit/BitmapButton.h"

class ScrollArea;

// What is under way, by kind, and one of it chosen to be sped up. Where nothing is, a click leads to where it begins.
class StoreJobs : public Widget {
public:
    StoreJobs(const Rectangle& box, IStorePresenter& presenter, Action onChoice, Action onLeave);
    void refresh();  // each second, and whenever something has begun or ended
    void choose(int token);
    TransactionPtr chosen() const;  // the first one until somebody chooses; none while nothing is under way

private:
    using Jobs = std::vector<std::vector<TransactionPtr>>;  // by WorkInfo::Kind
    Jobs jobs() const;
    void build();
    std::shared_ptr<BitmapButton> addRow(double y, Action action);
    void addJob(double y, const TransactionPtr& job);
    void addIdle(double y, int kind);

    struct Row {
        TransactionPtr job;
        std::shared_ptr<BitmapButton> button;
        std::shared_ptr<Label> left;
    };
    IStorePresenter& _presenter;
    const Action _onChoice, _onLeave;
    int _token = -1;
    Jobs _jobs;
    std::vector<Row> _rows;
    std::shared_ptr<ScrollArea> _area;
};
