import './style/main.css'
import './version-label'
import './i18n/language-switch'
import { installControls } from './controls'
import { initDraggableModals } from './draggable-dialogs'
import { installHeaderMenus } from './header-menus'
import './page-helpers'
import './design-server'
import './floating-chart'
import './update-check'
import './theme'
import './rails'
import './array-panels'
import './views'
import './settings-dialog'
import './ai-key'
import './ask-assistant'
import './one-time-notice'
import './reload'

installControls()
installHeaderMenus()
initDraggableModals()
