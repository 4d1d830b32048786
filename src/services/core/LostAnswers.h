#pragma once

class HttpRequest;

// Tells whether the backend was heard when a call ended last. When it was not, what was asked for may be done all the
// same, and nobody can say that it failed.
namespace LostAnswers {

void Note(const HttpRequest& ended);
bool WasLast();

}  // namespace LostAnswers
