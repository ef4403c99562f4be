#pragma once
// Prevents updates of the board while an animation plays on it. Updates that arrive in the meantime are applied when
// the last Hold is destroyed.
#include "features/clubbingo/ClubZidorDataProvider.h"

namespace Brackwen::Client {

class ClubZidorDataProvider::Hold {
public:
    explicit Hold(ClubZidorDataProvider& board) : _board(RefTo(&board)) {
        ++_board->_holds;
        _board->UpdateCallButton();
    }
    ~Hold() {
        --_board->_holds;
        if (_board->_isRefreshDue) _board->Trigger("club_zidor_data_updated");
        _board->UpdateCallButton();
    }
    Hold(const Hold&) = delete;

private:
    const Ref<ClubZidorDataProvider> _board;
};

} // namespace Brackwen::Client
