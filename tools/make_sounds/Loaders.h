#pragma once

// The client looks for the sounds of each card and of each event of the announcer in a template of that name. Writes
// those that are not there yet.
void WriteLoaders();
