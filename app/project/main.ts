/*
 * Loads the dialogs' styles and the project modules for their side effects, and publishes the
 * format version and field lists on the page.
 */
import './project-dialogs.css'
import { publish } from '../shell/page'
import {
  PROJECT_BOX_FIELDS,
  PROJECT_DIM_FIELDS,
  PROJECT_DRIVER_FIELDS,
  PROJECT_FORMAT_VERSION,
} from './project-file'
import './new-project'
import './project-commands'
import './design-export'

const published = publish({
  PROJECT_FORMAT_VERSION,
  PROJECT_DRIVER_FIELDS,
  PROJECT_BOX_FIELDS,
  PROJECT_DIM_FIELDS,
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}
