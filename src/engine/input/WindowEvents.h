#pragma once

// Hands on what the window system tells: input, focus, and that the client is to end or rest. Nothing without a window.
void TakeWindowEvents();
