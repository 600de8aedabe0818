#pragma once

namespace engine {

// For runs that must repeat. From now on an exchange is carried out whole when it is sent, however long that
// takes on the wall's clock, and its reply is told so many frames later. With 0 they run beside the frames.
void SetHttpLockstep(int frames);

// From now on the game hears of each reply so much later, by its own frames. In lockstep one that would come
// after its request's time-out is lost.
void SetHttpDelay(double seconds);

// While it lives, every reply is there when the call that sends the request returns, so that a chain of
// requests ends within one frame.
class HttpAtOnce {
 public:
  HttpAtOnce();
  ~HttpAtOnce();
  HttpAtOnce(const HttpAtOnce&) = delete;
};

// Somebody waits for a reply.
bool IsHttpBusy();

}  // namespace engine
