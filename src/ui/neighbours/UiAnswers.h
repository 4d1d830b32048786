#pragma once

// Lets the services and the downloads reach texts, settings and dialogs.
void InstallUiAnswers();
