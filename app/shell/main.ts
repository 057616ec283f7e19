/*
 * Starts the shell: modules imported only for their side effects set themselves up as they are
 * evaluated, in the order listed, and the three install calls run after the last import has
 * finished.
 */
import './style/main.css'
import './boot/version-label'
import './i18n/language-switch'
import { installControls } from './controls'
import { initDraggableModals } from './dialogs/draggable-dialogs'
import { installHeaderMenus } from './frame/header-menus'
import './page-helpers'
import './field-entry'
import './design-server'
import './dialogs/floating-chart'
import './theme'
import './frame/rails'
import './frame/array-panels'
import './frame/views'
import './frame/outage-lines'
import './dialogs/settings-dialog'
import './dialogs/ai-key'
import './ask-assistant'
import './dialogs/one-time-notice'
import './reload'

installControls()
installHeaderMenus()
initDraggableModals()
