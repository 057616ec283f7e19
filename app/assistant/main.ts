// The AI assistant: a chat whose model reads and changes the whole design through tools.
import '../designer/main'
import './assistant.css'
import './chat/turns'
import './chat/clear-chat'
