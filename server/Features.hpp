#pragma once

namespace server {

class Server;

// What the server answers, by feature; each is in the file of its name.
void answerLogin(Server& server);
void answerPlayer(Server& server);

} // namespace server
