// Linked into the client. The C library's own allocator keeps most of what was freed: after an evening that is a third
// of all. This one gives back what nobody has used for ten seconds, on a thread of its own.

extern "C" {

extern const char* malloc_conf;

// Large blocks are treated as all others, because textures and decoded pictures come and go with each screen.
const char* malloc_conf = "background_thread:true,dirty_decay_ms:10000,muzzy_decay_ms:0,narenas:1,oversize_threshold:0";
}
