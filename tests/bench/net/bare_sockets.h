// The reference for calls: as many bytes there and back over sockets alone.
#pragma once
#include <benchmark/benchmark.h>

#include "engine/device/tcp.h"
#include "proto/protocol.h"

namespace net {

// One thread plays both ends in strict turn, so the time is that of a full round trip.
inline void SendBytesBothWays(benchmark::State& state, proto::RecordRef request, proto::RecordRef response) {
  engine::TcpListener listener(0);
  engine::TcpSocket client;
  client.Connect("127.0.0.1", listener.Port());
  while (client.Connecting()) {
  }
  const auto server = listener.Accept();
  constexpr size_t FrameHead = 7;
  // Just the lengths matter: filler as long as the packed record plus FrameHead. Packing happens
  // here, before the loop, and stays out of the time.
  const std::string there(FrameHead + proto::PackRequest(request, 1000).size(), 'x');
  const std::string back(FrameHead + proto::PackAnswer(response, 1000).size(), 'x');
  uint8_t received[256];
  for (auto _ : state) {
    client.Send(there);
    server->Receive(received);
    server->Send(back);
    client.Receive(received);
  }
}

}  // namespace net
