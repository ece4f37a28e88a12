#pragma once

#include <string>

/// How scripts connect the client. What comes of it reaches their entry points, also when the connection could not even
/// be started; the last call decides which.
namespace client {

/// OnConneted, OnDisconnected or OnConnectFault.
void ConnectToGate(const std::string& host, int port);
/// Asks that server for new versions: OnDirectoryCheck, OnDirectoryDisconnected or OnDirectoryConnectFault. Nobody is
/// asked while updates are off.
void ConnectToDirectory();
/// The gate that the directory server named: OnDirectoryServerList with 0 for a connection, -1 for a bad address, -2
/// for no answer and -3 for a lost connection.
void ConnectToServerList();

}  // namespace client
