#include "session/offline/OfflineRemoteServer.h"

#include <filesystem>

namespace Brackwen::Client {

static std::string JoinPath(const std::string& folder, std::string_view name) {
    return std::filesystem::path(folder) / name;
}

OfflineRemoteServer::OfflineRemoteServer(const std::string& dataFolder)
    : _folder(JoinPath(dataFolder, OfflineRemoteState::cPersistedDirectoryName)),
      _messages(OfflineMessages::Of(dataFolder)) {
    OfflineRemoteState stored = OfflineRemoteState::Load(_folder);
    _encodedGameState = std::move(stored.EncodedGameState).value_or("");
    _sharedDocuments.emplace(_messages, std::move(stored.SharedDocuments).value_or(JsonObject()));
}

static void RequireCall() {
    if (!OfflineRemoteServer::IsRemoteSimProcessing())
        throw InvalidOperationException("Attempt to access remote resource directly");
}

const std::string& OfflineRemoteServer::EncodedGameState() const {
    RequireCall();
    return _changedGameState ? *_changedGameState : _encodedGameState;
}

void OfflineRemoteServer::SetEncodedGameState(std::string state) {
    RequireCall();
    _changedGameState = std::move(state);
}

OfflineSharedDataProvider& OfflineRemoteServer::SharedDocuments() {
    RequireCall();
    return *_sharedDocuments;
}

void OfflineRemoteServer::AfterSave(std::function<void()> work) {
    RequireCall();
    _afterSave.push_back(std::move(work));
}

void OfflineRemoteServer::BeginCall() {
    _changedGameState.reset();
    _afterSave.clear();
    _sharedDocuments->StartTransaction();
}

void OfflineRemoteServer::EndCall() {
    OfflineRemoteState{_changedGameState, _sharedDocuments->GetAllIfChanged()}.Save(_folder);
    _sharedDocuments->EndTransaction();
    if (_changedGameState) _encodedGameState = std::move(*_changedGameState);
    _changedGameState.reset();
    for (const std::function<void()>& work : _afterSave) work();
}

} // namespace Brackwen::Client
