// The library's threads don't survive a fork. In a child process they are gone, and what they held is held for ever.
#pragma once

// Before the library starts a thread of its own. A program may fork until then and use the library in the child.
void noteThreadStart();

bool wereThreadsKilled();
