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

// Short notices, shown one at a time. What doesn't belong to the present state of the game waits for its own.
class ToastController : public Injectable {
public:
    ToastController();
    void inject(Context& context) override;
    void init() override;

    // One that tells of something passing isn't shown once that has ended.
    void addToast(const ToastKind& kind, std::shared_ptr<View> view, std::function<bool()> ended = {});
    void killCurrentToast();
    void resume();                         // a place is seen in which those that wait may belong
    void withdraw(const ToastKind& kind);  // what these tell is no news any more

    // A timed action is done: asks for the toast that tells of it.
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
