#pragma once

class HttpRequest;

// Whether the call that ended last got no answer, one that can't be read, or only an error of the server. What it asked
// for may be done all the same, and nobody can say that it failed.
namespace LostAnswers {

void Note(const HttpRequest& ended);
// For what the request itself doesn't tell.
void NoteLost();
bool WasLast();

}  // namespace LostAnswers
