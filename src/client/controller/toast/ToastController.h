#pragma once
#include <functional>

#include "base/Context.h"
#include "util/priorityqueue/ArrayPriorityQueue.h"

class BattleModel;
class FTEController;
class IPrototype;
class SoundController;
class Timer;
class TransactionVO;
class View;
class ViewController;
struct ToastKind;

// Shows notices ("toasts") one at a time. Notices that don't belong to the present state of the game wait for theirs.
class ToastController : public Injectable {
public:
    ToastController();
    void inject(Context& context) override;
    void init() override;

    // `ended` tells whether the notice is outdated: then it is dropped instead of being shown.
    void addToast(const ToastKind& kind, std::shared_ptr<View> view, std::function<bool()> ended = {});
    void killCurrentToast();
    void resume();                         // called when a new place can be seen: shows a waiting notice
    void withdraw(const ToastKind& kind);  // drops all notices of a kind, also the visible one

    // Requests the notice that a transaction is done.
    void addTransactionToast(std::shared_ptr<IPrototype> prototype, std::shared_ptr<TransactionVO> transaction);

private:
    struct Toast;
    void showToast();
    bool belongsHere(const Toast& toast) const;

    BattleModel* _battleModel = nullptr;
    EventDispatcher* _events = nullptr;
    FTEController* _fteController = nullptr;
    SoundController* _soundController = nullptr;
    ViewController* _viewController = nullptr;
    std::shared_ptr<Timer> _timer;
    ArrayPriorityQueue<Toast> _queue;
    std::shared_ptr<Toast> _current;
};
