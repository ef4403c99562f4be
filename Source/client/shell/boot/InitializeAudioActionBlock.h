#pragma once
// The step of the login from which on the game is heard.
#include "client/shell/boot/LoginFlow.h"
#include "client/shell/boot/Main.h"

namespace Brackwen::Client {

class InitializeAudioActionBlock final : public SingleTaskBlock, public IAsyncActionBlock {
public:
    explicit InitializeAudioActionBlock(Main& main) : _main(&main) {}

    Task<> PerformAsync() override {
        _main->InitializeAudio();
        _completed = true;
        return CompletedTask();
    }

private:
    const Handle<Main> _main;
};

} // namespace Brackwen::Client
