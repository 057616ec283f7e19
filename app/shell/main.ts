import './style/main.css'
import './i18n/language-switch'
import { installControls } from './controls'
import { installHeaderMenus } from './header-menus'
import './page-helpers'
import './design-server'
import './theme'
import './panels'
import './views'

installControls()
installHeaderMenus()
