#pragma once
#include "model/transaction/WorkInfo.h"
#include "presenter/shared/IStorePresenter.h"
#include "ui/kit/BitmapButton.h"

class ScrollArea;

// The list of the work under way, by kind, in which the player selects the work to speed up. For a kind without work, a
// row leads to the window where such work is ordered.
class StoreJobs : public Widget {
public:
    StoreJobs(const Rectangle& box, IStorePresenter& presenter, Action onChoice, Action onLeave);
    void refresh();  // called every second and whenever work has begun or ended, while the page of speed-ups is shown
    void choose(int token);
    TransactionPtr chosen() const;  // the selected work, by default the first; null if there is none

private:
    using Jobs = std::vector<std::vector<TransactionPtr>>;  // by WorkInfo::Kind
    Jobs jobs() const;
    void showChosen();
    void build();
    std::shared_ptr<BitmapButton> addRow(double y, Action action);
    void addJob(double y, const TransactionPtr& job);
    void addIdle(double y, WorkInfo::Kind kind);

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
