#pragma once

// The client looks for the sounds of each event of the announcer and each speech bubble in a template of
// that name. Writes those that are not there yet.
void WriteLoaders();
